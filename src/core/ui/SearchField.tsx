import { Search } from 'lucide-react';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly value: string;
  readonly onChange: (value: string) => void;
  readonly label?: string;
  /** For searches by number. */
  readonly inputMode?: 'numeric';
  /** Called for Enter, to go to the result. */
  readonly onEnter?: () => void;
}

export function SearchField({ value, onChange, label, inputMode, onEnter }: Props) {
  const { t } = useTexts();
  const text = label ?? t('search');
  return (
    <div className="search-field">
      <Search size={19} aria-hidden />
      <input
        type="search"
        inputMode={inputMode}
        aria-label={text}
        placeholder={text}
        value={value}
        onChange={(event) => onChange(event.target.value)}
        // The field may be inside a form, which Enter must not send.
        onKeyDown={(event) => {
          if (event.key !== 'Enter') return;
          event.preventDefault();
          onEnter?.();
        }}
      />
    </div>
  );
}
