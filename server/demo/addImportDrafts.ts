import type { Demo } from './Demo.ts';

/** Imports of whole projects, one in each stage. */
export function addImportDrafts(_: Demo): void {}
