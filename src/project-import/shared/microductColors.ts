/** The colours of microducts as workbooks name them, in the order of the colour code. */
export const MICRODUCT_COLORS_DE = [
  'rot',
  'grün',
  'blau',
  'gelb',
  'weiß',
  'grau',
  'braun',
  'violett',
  'türkis',
  'schwarz',
  'orange',
  'rosa',
] as const;
