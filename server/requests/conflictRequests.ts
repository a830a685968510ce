import type { RequestDefinition } from '../http/request.ts';

/** The conflicts in an imported workbook, their decisions, and the history of its corrections. */
export const conflictRequests: readonly RequestDefinition[] = [];
