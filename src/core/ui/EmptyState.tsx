import { Inbox, SearchX } from 'lucide-react';
import type { ReactNode } from 'react';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly title?: string;
  /** Whether a search or filter is active: the list has entries, but none of them match. */
  readonly isNarrowed?: boolean;
  readonly children?: ReactNode;
}

export function EmptyState({ title, isNarrowed = false, children }: Props) {
  const { t } = useTexts();
  return (
    <section className="empty-state">
      {isNarrowed ? <SearchX size={32} aria-hidden /> : <Inbox size={32} aria-hidden />}
      <h2>{isNarrowed ? t('stage322.noResults') : (title ?? t('ui339.empty'))}</h2>
      {!isNarrowed && children}
    </section>
  );
}
