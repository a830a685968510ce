import { Inbox } from 'lucide-react';
import type { ReactNode } from 'react';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly title?: string;
  readonly children?: ReactNode;
}

export function EmptyState({ title, children }: Props) {
  const { t } = useTexts();
  return (
    <section className="empty-state">
      <Inbox size={32} aria-hidden />
      <h2>{title ?? t('ui339.empty')}</h2>
      {children}
    </section>
  );
}
