import type { RequestDefinition } from '../http/request.ts';

/** The corrections of any record: what can be changed at it, and the change with its preview. */
export const editRequests: readonly RequestDefinition[] = [];
