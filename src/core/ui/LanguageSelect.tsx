import { useTexts } from '../../translations/useTexts.ts';
import { LanguageMode } from '../contracts/accounts.ts';

interface Props {
  readonly mode: LanguageMode;
  readonly onChange: (mode: LanguageMode) => void;
  readonly disabled?: boolean;
}

export function LanguageSelect({ mode, onChange, disabled }: Props) {
  const { t } = useTexts();
  return (
    <select
      aria-label={t('language')}
      value={mode}
      disabled={disabled}
      onChange={({ target }) => onChange(LanguageMode.parse(target.value))}
    >
      {LanguageMode.options.map((option) => (
        <option key={option} value={option}>
          {t(option)}
        </option>
      ))}
    </select>
  );
}
