import { ChevronDown } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { useTexts } from '../../translations/useTexts.ts';
import './history.css';

interface Props {
  readonly title: string;
  /** Who, when, and where. */
  readonly about: ReactNode;
  /** Made once they are opened: a single change can list hundreds of tubes. */
  readonly details?: (() => ReactNode) | undefined;
}

/** One entry of a history, with what was changed folded away below it. */
export function HistoryRow({ title, about, details }: Props) {
  const { t } = useTexts();
  const [isOpen, setIsOpen] = useState(false);
  return (
    <li className="history-row">
      <div className="grow">
        <b>{title}</b>
        {about}
      </div>
      {details && (
        <button type="button" className="icon" aria-expanded={isOpen} onClick={() => setIsOpen(!isOpen)}>
          <span className="text">{t('changeDetails')}</span>
          <ChevronDown size={20} aria-hidden />
        </button>
      )}
      {details && isOpen && <div className="details">{details()}</div>}
    </li>
  );
}
