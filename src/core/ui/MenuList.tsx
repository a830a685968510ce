import { ChevronRight, type LucideIcon } from 'lucide-react';
import { Link } from 'react-router';

export interface MenuListItem {
  readonly to: string;
  readonly label: string;
  readonly icon: LucideIcon;
}

interface Props {
  readonly items: readonly MenuListItem[];
  readonly testId?: string;
}

/** A vertical list of links to other pages. */
export function MenuList({ items, testId }: Props) {
  return (
    <ul className="panel rows menu-list" data-testid={testId}>
      {items.map(({ to, label, icon: Icon }) => (
        <li key={to}>
          <Link to={to}>
            <Icon size={22} aria-hidden />
            <span className="grow">{label}</span>
            <ChevronRight size={20} aria-hidden />
          </Link>
        </li>
      ))}
    </ul>
  );
}
