import type { Demo } from './Demo.ts';

/** Errors that were reported, suggestions to be settled, and corrections with their traces in the log. */
export function addCorrections(_demo: Demo): void {}
