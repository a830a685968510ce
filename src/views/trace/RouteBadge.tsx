/*
 * Draws a label with an icon and a CSS class, each looked up by the status. The status is any
 * string, so a word without an entry still gives a badge, with a plain circle and no extra class.
 */
import { Bookmark, Circle, CircleCheck, CircleDot, type LucideIcon, TriangleAlert } from 'lucide-react';

interface Props {
  readonly status: string;
  readonly label: string;
}

/** Badge for the status of a signal path or of one of its splices. */
export function RouteBadge({ status, label }: Props) {
  const Icon = iconByStatus[status] ?? Circle;
  return (
    <span className={`badge ${routeBadgeClass(status)}`}>
      <Icon size={14} aria-hidden />
      {label}
    </span>
  );
}

function routeBadgeClass(status: string): string {
  return classByStatus[status] ?? '';
}

const classByStatus: Readonly<Record<string, string>> = {
  COMPLETE: 'completed',
  COMPLETED: 'completed',
  IN_PROGRESS: 'begun',
  STARTED: 'begun',
  BLOCKED: 'blocked',
  CONFLICT: 'pending',
  INCOMPLETE: 'pending',
  UNPLANNED: 'pending',
  RESERVE: 'reserve',
};

/**
 * INCOMPLETE and UNPLANNED have a class but no entry here, so they get the circle.
 */
const iconByStatus: Readonly<Record<string, LucideIcon>> = {
  COMPLETE: CircleCheck,
  COMPLETED: CircleCheck,
  BLOCKED: TriangleAlert,
  CONFLICT: TriangleAlert,
  IN_PROGRESS: CircleDot,
  STARTED: CircleDot,
  RESERVE: Bookmark,
};
