import { ChevronRight } from 'lucide-react';
import type { ReactNode } from 'react';
import { Link } from 'react-router';

interface RecordLink {
  readonly id: string;
  readonly to: string;
  readonly title: ReactNode;
  readonly description?: ReactNode;
  /** Whether the record is shown beside the list. */
  readonly isCurrent?: boolean;
}

interface Props {
  readonly items: readonly RecordLink[];
  /** Whether the list is already inside a panel. */
  readonly isPlain?: boolean;
}

/** A list of links to records. Each takes two short lines on a phone and one line on a wide screen. */
export function RecordLinks({ items, isPlain = false }: Props) {
  return (
    <ul className={`${isPlain ? '' : 'panel '}rows record-links`}>
      {items.map(({ id, to, title, description, isCurrent }) => (
        <li key={id}>
          <Link to={to} aria-current={isCurrent || undefined}>
            <b>{title}</b>
            {description !== undefined && <small>{description}</small>}
            <ChevronRight size={20} aria-hidden />
          </Link>
        </li>
      ))}
    </ul>
  );
}
