import type { OnlineWrite } from './OnlineWrite.ts';

export const networkWrites: readonly OnlineWrite[] = [];
