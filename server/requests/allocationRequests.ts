import type { RequestDefinition } from '../http/request.ts';

/** Reserves of an approved plan for a new cabinet. */
export const allocationRequests: readonly RequestDefinition[] = [];
