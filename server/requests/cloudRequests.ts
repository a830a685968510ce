import type { RequestDefinition } from '../http/request.ts';

/** The company's cloud storage: its settings, its uploads and its backups. */
export const cloudRequests: readonly RequestDefinition[] = [];
