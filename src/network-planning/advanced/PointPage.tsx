import type { LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { BackLink } from '../../editing/BackLink.tsx';
import type { TextKey } from '../../translations/translate.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly back: string;
  readonly title: string;
  readonly description: string;
  readonly links: readonly (readonly [to: string, label: TextKey, icon: LucideIcon])[];
  readonly children: ReactNode;
}

/** Layout of the advanced screens for a single cabinet, closure or POP. */
export function PointPage({ back, title, description, links, children }: Props) {
  const { t } = useTexts();
  return (
    <>
      <div className="planning-head">
        <BackLink to={back} label="screenNav.back" />
        <PageHeader title={title} description={description} />
      </div>
      {children}
      <div className="quiet-links">
        {links.map(([to, label, Icon]) => (
          <Link key={to} to={to}>
            <Icon size={20} aria-hidden />
            {t(label)}
          </Link>
        ))}
      </div>
    </>
  );
}
