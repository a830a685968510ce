import { Search } from 'lucide-react';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly value: string;
  readonly onChange: (value: string) => void;
  readonly label?: string;
  /** For a search by number. */
  readonly inputMode?: 'numeric';
  /** Goes to what has been found. */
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
        // It may stand in a form, which isn't sent by searching.
        onKeyDown={(event) => {
          if (event.key !== 'Enter') return;
          event.preventDefault();
          onEnter?.();
        }}
      />
    </div>
  );
}
