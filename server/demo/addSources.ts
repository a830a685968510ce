import type { Demo } from './Demo.ts';

/** A document that objects were taken from. */
export function addSources(_demo: Demo): void {}
