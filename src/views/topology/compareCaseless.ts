const collator = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' });

/** Neither case nor accents count, and 9 comes before 10. */
export const compareCaseless: (a: string, b: string) => number = collator.compare;
