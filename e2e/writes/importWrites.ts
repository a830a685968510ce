import type { OnlineWrite } from './OnlineWrite.ts';

export const importWrites: readonly OnlineWrite[] = [];
