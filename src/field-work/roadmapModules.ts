import { type LucideIcon, Ruler } from 'lucide-react';

interface RoadmapModule {
  readonly slug: string;
  readonly icon: LucideIcon;
  readonly isForAdmins: boolean;
}

/** Planned parts of a project. Each of them already has a placeholder page. */
export const ROADMAP_MODULES: readonly RoadmapModule[] = [
  { slug: 'aufmass', icon: Ruler, isForAdmins: true },
];
