import type { Demo } from './Demo.ts';

/** A cable whose new run is ready to be applied, and one between two closures that can be given another end. */
export function addTechnicalChange(_demo: Demo): void {}
