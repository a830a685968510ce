import type { RequestDefinition } from '../http/request.ts';

/** The newest Android package. */
export const appUpdateRequests: readonly RequestDefinition[] = [];
