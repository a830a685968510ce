import { LanguageMode } from '../../core/contracts/accounts.ts';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly mode: LanguageMode;
  readonly onChange: (mode: LanguageMode) => void;
}

export function LanguageSelect({ mode, onChange }: Props) {
  const { t } = useTexts();
  return (
    <select
      aria-label={t('language')}
      value={mode}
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
