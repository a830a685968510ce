import { ChevronDown } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { useTexts } from '../../translations/useTexts.ts';
import './history.css';

interface Props {
  /** What was done. */
  readonly title: ReactNode;
  /** Who did it, where that is known. */
  readonly person: ReactNode;
  readonly date: string;
  /** What it was done to, in a history of many things. */
  readonly place?: ReactNode;
  /** What has to be read without a tap, such as a reason. */
  readonly children?: ReactNode;
  /** What can be done with the entry, at the end of its line. */
  readonly actions?: ReactNode;
  /** Made once they are opened: a single change can list hundreds of tubes. */
  readonly details?: (() => ReactNode) | undefined;
}

/** One entry of any history, in a list of class "rows": what, who, when, and what was changed folded away below it. */
export function HistoryRow({ title, person, date, place, children, actions, details }: Props) {
  const { t, locale } = useTexts();
  const [isOpen, setIsOpen] = useState(false);
  return (
    <li className="history-row">
      <div className="grow">
        <div className="entry">
          <b>{title}</b>
          <small>
            {person}
            {person && ' · '}
            <time dateTime={date}>{formatDateTime(date, locale)}</time>
          </small>
          {place}
        </div>
        {children}
      </div>
      {actions}
      {details ? (
        <button type="button" className="icon" aria-expanded={isOpen} onClick={() => setIsOpen(!isOpen)}>
          <span className="text">{t('changeDetails')}</span>
          <ChevronDown size={20} aria-hidden />
        </button>
      ) : (
        !actions && <span className="no-details" />
      )}
      {details && isOpen && <div className="details">{details()}</div>}
    </li>
  );
}
