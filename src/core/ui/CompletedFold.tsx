import type { ReactNode } from 'react';
import { useTexts } from '../../translations/useTexts.ts';
import { CollapsibleSection } from './CollapsibleSection.tsx';

interface Props {
  readonly completed: boolean;
  readonly label: string;
  readonly children: ReactNode;
}

/** Folds completed work away. A tap unfolds it. */
export function CompletedFold({ completed, label, children }: Props) {
  const { t } = useTexts();
  if (!completed) return children;
  return <CollapsibleSection title={`${t('remaining.completed')} · ${label}`}>{children}</CollapsibleSection>;
}
