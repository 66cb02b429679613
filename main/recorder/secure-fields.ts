/** What fields for passwords and payment cards are called, in the languages that Norvanta speaks. */
const secretWords = [
  /pass(?:word|code|phrase|wort)|secure/,
  /kennwort|geheimzahl/,
  /contrase(?:ñ|n)a|clave (?:de acceso|secreta)|código secreto/,
  /mots? de passe|code (?:secret|confidentiel|pin)/,
  /codice segreto|parola d.ordine/,
  /パスワード|パスコード|パスフレーズ|暗証番号|暗証コード/,
  /密码|密碼|口令/,
  /(?:credit ?|debit ?)?card ?(?:number|no\b)|(?:security|verification) ?code|(?<!\p{L})cv[cv]2?(?!\p{L})/u,
  /kartennummer|(?:sicherheits|prüf)(?:code|nummer|ziffer)/,
  /n[úu]mero de (?:la )?tarjeta|código de seguridad/,
  /num[ée]ro de (?:la )?carte|code de sécurité|cryptogramme/,
  /numero (?:della |di )?carta|codice di sicurezza/,
  /カード番号|セキュリティー?コード/,
  /卡号|安全码/,
]
/** A "pin" alone, and not the one within "shipping". */
const pin = /(?<!\p{Script=Latin})pin(?!\p{Script=Latin})/u

/** Whether something that is said of a field means that nobody may read what is typed there. */
export const isSecureField = (...texts: readonly (string | undefined)[]): boolean =>
  texts.some((text) => {
    if (!text) return false
    // Ids are often written as "userPin".
    const words = text
      .normalize('NFKC')
      .replace(/(\p{Ll})(?=\p{Lu})/gu, '$1 ')
      .toLowerCase()
    return (
      pin.test(words) || secretWords.some((word) => word.test(words) || word.test(words.replace(/\s/g, '')))
    )
  })
