import type { ComponentProps } from 'react';
import { useTexts } from '../../translations/useTexts.ts';

const SHORTEST_REASON = 3;

/** Every decision needs one. */
export function isReason(text: string): boolean {
  return text.trim().length >= SHORTEST_REASON;
}

/** Why something is decided as it is. */
export function ReasonField(props: ComponentProps<'textarea'>) {
  const { t } = useTexts();
  return (
    <label className="short-note">
      {t('planning.reason')}
      <textarea rows={1} minLength={SHORTEST_REASON} maxLength={4000} {...props} />
    </label>
  );
}
