import koffi from 'koffi'

/**
 * Debian's speech recogniser, as its library offers it: one search at a time over one utterance, for one
 * voice at one moment. It knows English.
 */

const base = koffi.load('libsphinxbase.so.3')
const library = koffi.load('libpocketsphinx.so.3')

const argumentNames = library.func('void *ps_args()')
const readArguments = base.func('void *cmd_ln_init(void *before, void *names, int32_t strict, ...)')
const open = library.func('void *ps_init(void *config)')
const startUtterance = library.func('int ps_start_utt(void *decoder)')
const endUtterance = library.func('int ps_end_utt(void *decoder)')
const hear = library.func(
  'int ps_process_raw(void *decoder, const int16_t *samples, size_t count, int no_search, int is_whole)',
)
const isInSpeech = library.func('uint8_t ps_get_in_speech(void *decoder)')
const getText = library.func('const char *ps_get_hyp(void *decoder, _Out_ int32_t *score)')
const countFrames = library.func('int ps_get_n_frames(void *decoder)')
const setGrammar = library.func(
  'int ps_set_jsgf_string(void *decoder, const char *name, const char *grammar)',
)
const setPhones = library.func('int ps_set_allphone_file(void *decoder, const char *name, const char *file)')
const getSearch = library.func('const char *ps_get_search(void *decoder)')
const setSearch = library.func('int ps_set_search(void *decoder, const char *name)')
const findWord = library.func('void *ps_lookup_word(void *decoder, const char *word)')
const addWord = library.func(
  'int ps_add_word(void *decoder, const char *word, const char *phones, int update)',
)

const folder = '/usr/share/pocketsphinx/model/en-us'
const options: Readonly<Record<string, string>> = {
  '-hmm': `${folder}/en-us`,
  '-lm': `${folder}/en-us.lm.bin`,
  '-dict': `${folder}/cmudict-en-us.dict`,
  '-logfn': '/dev/null',
  // Pure silence, as a microphone without a room gives it, has no loudness that it could compare.
  '-dither': 'yes',
  '-allphone_ci': 'yes',
  // How a voice sounds after the browser has worked on it; otherwise the first words would be misheard.
  '-cmninit': '48.5,-11,9.4,19,-1,3,2,-7,-6,-5.2,7.5,0.7,1',
  // The browser has taken it out already, and twice is too much.
  '-remove_noise': 'no',
}

/** Words of this machine's programs that no dictionary has. */
const newWords: Readonly<Record<string, string>> = {
  norvanta: 'N AO R V AE N T AH',
  xterm: 'EH K S T ER M',
  zenity: 'Z EH N AH T IY',
}

export class Decoder {
  readonly #decoder: unknown
  /** The search over all that people say. */
  readonly #free: string
  #grammars = 0

  constructor() {
    const named = Object.entries(options).flatMap(([name, value]) => ['str', name, 'str', value])
    this.#decoder = open(readArguments(null, argumentNames(), 1, ...named, 'void *', null))
    if (!this.#decoder) throw new Error('The speech recogniser has no model: install "pocketsphinx-en-us"')
    for (const [word, phones] of Object.entries(newWords)) addWord(this.#decoder, word, phones, 1)
    setPhones(this.#decoder, 'phones', null)
    this.#free = getSearch(this.#decoder) as string
  }

  knows(word: string): boolean {
    return findWord(this.#decoder, word) !== null
  }

  /** Listens for these phrases alone; returns the name of the search. */
  addGrammar(phrases: readonly string[]): string {
    const name = `grammar-${++this.#grammars}`
    const grammar = `#JSGF V1.0;\ngrammar phrases;\npublic <phrase> = ${phrases.join(' | ')};`
    if (setGrammar(this.#decoder, name, grammar) < 0) throw new Error('The phrases make no grammar')
    return name
  }

  start(search = this.#free): void {
    setSearch(this.#decoder, search)
    startUtterance(this.#decoder)
  }

  /** Whether somebody speaks now. */
  accept(samples: Int16Array, isWhole = false): boolean {
    hear(this.#decoder, samples, samples.length, 0, isWhole ? 1 : 0)
    return isInSpeech(this.#decoder) !== 0
  }

  end(): void {
    endUtterance(this.#decoder)
  }

  /** What was heard, and how well each bit of sound fits it: the higher, the better. */
  get heard(): { readonly text: string; readonly score: number } {
    const score = [0]
    const text = (getText(this.#decoder, score) as string | null) ?? ''
    return { text, score: (score[0] ?? 0) / Math.max(1, countFrames(this.#decoder)) }
  }
}
