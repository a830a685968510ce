import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly value: string;
  readonly onChange: (text: string) => void;
}

/** Why an approved plan is changed. */
export function ReasonField({ value, onChange }: Props) {
  const { t } = useTexts();
  return (
    <label>
      {t('reserveAllocation.reason')}
      <textarea
        required
        rows={2}
        maxLength={4000}
        value={value}
        onChange={({ target }) => onChange(target.value)}
      />
    </label>
  );
}
