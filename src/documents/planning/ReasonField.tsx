import type { ComponentProps } from 'react';
import { SHORTEST_REASON } from '../../editing/isReason.ts';
import { useTexts } from '../../translations/useTexts.ts';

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
