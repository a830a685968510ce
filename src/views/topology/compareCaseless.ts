const collator = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' });

/** Ignores case and accents, and sorts 9 before 10. */
export const compareCaseless: (a: string, b: string) => number = collator.compare;
