import type { OnlineWrite } from './OnlineWrite.ts';

export const documentWrites: readonly OnlineWrite[] = [];
