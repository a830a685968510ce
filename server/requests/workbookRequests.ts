import type { RequestDefinition } from '../http/request.ts';

/** The rows of an imported workbook: reading, correcting, adding and taking them back, and the mended file. */
export const workbookRequests: readonly RequestDefinition[] = [];
