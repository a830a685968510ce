import { Cable, CircleDot, FileText, ListChecks, type LucideIcon, MessageSquare, Split } from 'lucide-react';
import type { TextKey } from '../translations/translate.ts';

export type ProjectTool = readonly [section: string, label: TextKey, icon: LucideIcon];

/** Lists of a project that have no tile. */
export const everybodysTools: readonly ProjectTool[] = [
  ['schachts', 'ui339.projectTools.schachts', CircleDot],
  ['bundles', 'ui339.tools.bundles', Cable],
  ['splices', 'ui339.categories.splice', Split],
  ['comments', 'comments', MessageSquare],
  ['reports', 'ui339.categories.reports', FileText],
];

/** Crews find these lists below the tiles, the office finds them among its tools. */
export const crewTools: readonly ProjectTool[] = [
  ...everybodysTools,
  ['planning', 'planning.tasks', ListChecks],
];
