import { ChevronDown } from 'lucide-react';
import { type ReactNode, useEffect, useRef } from 'react';
import { StatusBadge } from '../../core/ui/StatusBadge.tsx';
import { takeLostFocus } from '../../core/ui/takeLostFocus.ts';

interface Props {
  readonly title: string;
  /** A short description below the title. */
  readonly note?: string;
  /** How certain the analysis is, or what the user has decided. */
  readonly state: keyof typeof looks;
  readonly stateLabel: string;
  readonly isOpen: boolean;
  readonly isDisabled?: boolean;
  readonly onToggle: () => void;
  readonly children: ReactNode;
}

const looks = {
  EXACT: 'completed',
  REVIEW: 'pending',
  CONFLICT: 'blocked',
  UNRECOGNIZED: '',
  NEW: '',
  CONFIRMED: 'completed',
  REJECTED: '',
} as const;

/** A row in a list of results, which expands to show its details. */
export function ReviewRow(props: Props) {
  const { title, note, state, stateLabel, isOpen, isDisabled = false, onToggle, children } = props;
  const row = useRef<HTMLElement>(null);
  const button = useRef<HTMLButtonElement>(null);
  useEffect(() => {
    if (!isOpen) return undefined;
    // The row may have been opened by a tap in the document, so it can be out of view.
    row.current?.scrollIntoView({ block: 'nearest' });
    return () => {
      // The focused element may have disappeared with the details.
      takeLostFocus(button.current);
    };
  }, [isOpen]);
  return (
    <article ref={row} className="review-row" data-open={isOpen}>
      <h2>
        <button ref={button} type="button" aria-expanded={isOpen} disabled={isDisabled} onClick={onToggle}>
          <span className="grow">
            {title}
            {note && <small>{note}</small>}
          </span>
          <StatusBadge status={looks[state] ?? ''} label={stateLabel} />
          <ChevronDown size={20} aria-hidden />
        </button>
      </h2>
      {isOpen && <div className="stack">{children}</div>}
    </article>
  );
}
