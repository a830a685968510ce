import { ChevronRight } from 'lucide-react';
import type { ReactNode } from 'react';
import { Link } from 'react-router';

interface RecordLink {
  readonly id: string;
  readonly to: string;
  readonly title: ReactNode;
  readonly description?: ReactNode;
}

/** A list of records that each have a page: two short lines on a phone, one on a wide screen. */
export function RecordLinks({ items }: { readonly items: readonly RecordLink[] }) {
  return (
    <ul className="panel rows record-links">
      {items.map(({ id, to, title, description }) => (
        <li key={id}>
          <Link to={to}>
            <b>{title}</b>
            {description !== undefined && <small>{description}</small>}
            <ChevronRight size={20} aria-hidden />
          </Link>
        </li>
      ))}
    </ul>
  );
}
