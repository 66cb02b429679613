const wide =
  /[\u1100-\u115f\u2e80-\u9fff\uac00-\ud7a3\uf900-\ufaff\uff00-\uff60]|[\ud83c-\ud83e][\udc00-\udfff]/g

/** About how many letters of an alphabet take as much room: Chinese characters take that of two. */
export const textWidth = (text: string): number => text.length + (text.match(wide)?.length ?? 0)
