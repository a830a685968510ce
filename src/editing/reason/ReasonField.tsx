import type { ComponentProps } from 'react';
import { useTexts } from '../../translations/useTexts.ts';
import { SHORTEST_REASON } from '../isReason.ts';
import './decisionTools.css';

interface Props extends ComponentProps<'textarea'> {
  readonly label?: string;
}

/** Why something is decided as it is. */
export function ReasonField({ label, ...attributes }: Props) {
  const { t } = useTexts();
  return (
    <label className="short-note">
      {label ?? t('planning.reason')}
      <textarea rows={1} minLength={SHORTEST_REASON} maxLength={4000} {...attributes} />
    </label>
  );
}
