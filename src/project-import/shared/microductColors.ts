/** What workbooks call the colours of microducts, in the order of the colour codes. */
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
