import type { RequestDefinition } from '../http/request.ts';

/** Where signals run. */
export const traceRequests: readonly RequestDefinition[] = [];
