/*
 * Holds the navigation entries as plain data, so that the components that render them share
 * addresses, text keys and icons. Texts are stored as keys and translated at render time, which
 * lets them follow the active language.
 */
import {
  Building2,
  Cable,
  CircleDot,
  FileText,
  FolderOpen,
  House,
  ListChecks,
  type LucideIcon,
  Menu,
  MessageSquare,
  Server,
  Split,
} from 'lucide-react';
import type { TextKey } from '../../translations/translate.ts';

export interface NavigationItem {
  readonly to: string;
  readonly text: TextKey;
  readonly icon: LucideIcon;
}

/**
 * Sidebar puts the first three entries at its top and the others further down, so an entry
 * inserted before '/more' moves the split.
 */
export const BOTTOM_NAV_ITEMS: readonly NavigationItem[] = [
  { to: '/home', text: 'ui339.home', icon: House },
  { to: '/tasks', text: 'ui339.tasks', icon: ListChecks },
  { to: '/projects', text: 'ui339.projects', icon: FolderOpen },
  { to: '/more', text: 'ui339.more', icon: Menu },
];

export const BROWSE_ITEMS: readonly NavigationItem[] = [
  { to: '/browse/kvz', text: 'ui339.categories.kvz', icon: Server },
  { to: '/browse/muffen', text: 'ui339.categories.muffen', icon: CircleDot },
  { to: '/browse/popEvs', text: 'ui339.categories.popEvs', icon: Building2 },
  { to: '/browse/cables', text: 'ui339.categories.cables', icon: Cable },
  { to: '/browse/splice', text: 'ui339.categories.splice', icon: Split },
  { to: '/browse/comments', text: 'ui339.categories.comments', icon: MessageSquare },
  { to: '/browse/reports', text: 'ui339.categories.reports', icon: FileText },
];
