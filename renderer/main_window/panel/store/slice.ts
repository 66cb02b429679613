/** A part of the panel's store. It reads and changes nothing but its own values. */
export type Slice<Values> = (set: (changes: Partial<Values>) => void, get: () => Values) => Values
