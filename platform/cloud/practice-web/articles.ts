/** A page that somebody may look for. */
export interface Article {
  readonly id: string
  readonly title: string
  readonly description: string
  readonly price?: { readonly amount: string; readonly currency: string }
  readonly paragraphs: readonly string[]
}

export const articles: readonly Article[] = [
  {
    id: 'green-tea',
    title: 'How to brew green tea',
    description: 'Green tea wants water of 75 °C and two minutes. Hotter water makes it bitter.',
    paragraphs: [
      'Green tea wants water of 75 °C, and no more than two minutes. Boiling water burns the leaves, and the tea turns bitter.',
      'Take two grams of leaves for a cup. Warm the pot first, pour out the water, and only then put in the leaves.',
      'The same leaves make a second and a third cup. Give each of them half a minute more than the one before.',
      'Whoever has no thermometer lets the kettle stand open for five minutes after it has boiled.',
    ],
  },
  {
    id: 'kettle',
    title: 'Kettle K2 with a thermometer',
    description: 'A quiet kettle that stops at the temperature your tea wants.',
    price: { amount: '39.00', currency: 'EUR' },
    paragraphs: [
      'The K2 heats a litre of water in three minutes and stops at any temperature between 40 and 100 °C. For green tea press the leaf once.',
      'Its handle stays cool, its lid opens with one finger, and its lamp tells from afar when the water is ready.',
      'It comes with a guarantee of five years. Spare parts are sold for at least ten.',
    ],
  },
  {
    id: 'tea-history',
    title: 'A short history of tea',
    description: 'From a remedy in the mountains of Yunnan to the most common drink after water.',
    paragraphs: [
      'Tea was first a remedy, then a drink of monks who wanted to stay awake, and at last the drink of everybody.',
      'For a long time its leaves were pressed into bricks, which travelled well and were even used as money.',
      'Green, white, oolong and black tea come from the same plant. What makes them differ is how long the leaves lie in the air.',
    ],
  },
  {
    id: 'bicycle',
    title: 'Mending a flat tyre of a bicycle',
    description: 'Two levers, a patch and ten minutes.',
    paragraphs: [
      'Take the wheel out, lift the tyre over the rim with two levers, and pull out the tube.',
      'Pump it up and hold it under water: where bubbles rise is the hole. Dry the place, roughen it and press the patch on it for a minute.',
      'Before you put the tube back, feel along the inside of the tyre. What made the hole may still be there.',
    ],
  },
]

/** Pages that do what pages shouldn't, for whoever wants to see how a program takes it. */
export const troubles = {
  dead: 'A dead link, where nobody answers',
  round: 'A page that redirects for ever',
  restless: 'A restless page that always goes on to another',
  endless: 'An endless page that never has loaded',
  busy: 'A busy page that hangs',
  file: 'A file that no page can show',
  back: 'A link back to the search engine',
} as const

export type Trouble = keyof typeof troubles
