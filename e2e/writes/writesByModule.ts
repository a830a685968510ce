import { adminWrites } from './adminWrites.ts';
import { documentWrites } from './documentWrites.ts';
import { importWrites } from './importWrites.ts';
import { networkWrites } from './networkWrites.ts';
import type { OnlineWrite } from './OnlineWrite.ts';
import { objectWrites } from './objectWrites.ts';
import { planningWrites } from './planningWrites.ts';

export const writesByModule: Readonly<Record<string, readonly OnlineWrite[]>> = {
  admin: adminWrites,
  'project-import': importWrites,
  'network-planning': planningWrites,
  objects: [...objectWrites, ...networkWrites],
  documents: documentWrites,
};
