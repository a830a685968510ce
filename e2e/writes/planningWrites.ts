import type { OnlineWrite } from './OnlineWrite.ts';

export const planningWrites: readonly OnlineWrite[] = [];
