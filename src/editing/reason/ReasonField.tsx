import type { ComponentProps } from 'react';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { askForReason, SHORTEST_REASON } from './isReason.ts';
import './decisionTools.css';

interface Props extends ComponentProps<'textarea'> {
  readonly value: string;
  readonly label?: string | undefined;
  /** Whether the field itself says that the reason is missing or too short. Set this if no button says it. */
  readonly isAsking?: boolean;
}

export function ReasonField({ label, isAsking = false, ...attributes }: Props) {
  const { t } = useTexts();
  const missing = askForReason(attributes.value);
  return (
    <label className="short-note">
      {label ?? t('planning.reason')}
      <TextArea
        rows={1}
        minLength={SHORTEST_REASON}
        maxLength={4000}
        placeholder={isAsking ? t('planning.reasonFirst') : undefined}
        {...attributes}
      />
      {isAsking && missing === 'planning.reasonShort' && <small>{t(missing)}</small>}
    </label>
  );
}
