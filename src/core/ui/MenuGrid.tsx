import { Check, ChevronRight, type LucideIcon } from 'lucide-react';
import { Link } from 'react-router';
import { useTexts } from '../../translations/useTexts.ts';
import { softHyphens } from '../display/softHyphens.ts';

export interface MenuTile {
  readonly key: string;
  readonly to: string;
  readonly label: string;
  readonly subtitle?: string;
  readonly icon: LucideIcon;
  readonly badge?: string | number;
  /** How much work is left behind the tile; absent if there is only something to look at. */
  readonly left?: number;
  readonly accent?: 'primary' | 'muted';
  readonly testId?: string;
}

interface Props {
  readonly items: readonly MenuTile[];
  readonly className?: string;
  readonly testId?: string;
}

export function MenuGrid({ items, className = '', testId }: Props) {
  const { t } = useTexts();
  return (
    <div className={`nrv-menu-grid ${className}`} data-testid={testId}>
      {items.map(({ key, to, label, subtitle, icon: Icon, badge, left, accent, testId: tileTestId }) => (
        <Link
          key={key}
          to={to}
          className={`nrv-menu-tile ${accent ? `nrv-menu-tile--${accent}` : ''}`}
          data-testid={tileTestId}
        >
          <span className="top">
            <Icon size={26} aria-hidden />
            {left === 0 && <Check size={18} className="done" aria-hidden />}
            {badge !== undefined && badge !== '' && <span className="count">{badge}</span>}
            <ChevronRight size={18} className="arrow" aria-hidden />
          </span>
          <span>
            {softHyphens(label)}
            {subtitle && <small>{softHyphens(subtitle)}</small>}
            {left !== undefined && left > 0 && (
              <small className="left">{t('remaining.left', { count: left })}</small>
            )}
          </span>
        </Link>
      ))}
    </div>
  );
}
