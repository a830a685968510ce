import { ArrowRight } from 'lucide-react';
import { Link } from 'react-router';
import type { TextKey } from '../translations/translate.ts';
import { useTexts } from '../translations/useTexts.ts';

interface Props {
  readonly to: string;
  readonly next: TextKey;
  readonly isPrimary?: boolean;
}

/** Link to the next step of planning, labelled with the step's name. */
export function ContinueLink({ to, next, isPrimary = false }: Props) {
  const { t } = useTexts();
  return (
    <Link to={to} className={isPrimary ? 'button primary' : 'button'}>
      {t('planningFlow.continue')}: {t(next)}
      <ArrowRight size={20} aria-hidden />
    </Link>
  );
}
