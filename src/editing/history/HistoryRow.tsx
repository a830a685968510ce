import { ChevronDown } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { useTexts } from '../../translations/useTexts.ts';
import './history.css';

interface Props {
  /** Name of the action. */
  readonly title: ReactNode;
  /** The user who performed the action, if known. */
  readonly person: ReactNode;
  readonly date: string;
  /** The changed object, in a history of several objects. */
  readonly place?: ReactNode;
  /** Content that is always visible, such as a reason. */
  readonly children?: ReactNode;
  /** Buttons for the entry, at the end of its line. */
  readonly actions?: ReactNode;
  /** Only called when the user opens the details, since a single change can list hundreds of tubes. */
  readonly details?: (() => ReactNode) | undefined;
}

/**
 * An entry of any history, for a list with the class "rows". Shows the action, the user and the time. The details
 * are folded away.
 */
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
