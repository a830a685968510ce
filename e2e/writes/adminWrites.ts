import type { OnlineWrite } from './OnlineWrite.ts';

export const adminWrites: readonly OnlineWrite[] = [];
