import type { RequestDefinition } from '../http/request.ts';

/** What was done in a project on certain days. */
export const periodReportRequests: readonly RequestDefinition[] = [];
