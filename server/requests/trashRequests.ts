import type { RequestDefinition } from '../http/request.ts';

/** The way of a project to the trash and back. */
export const trashRequests: readonly RequestDefinition[] = [];
