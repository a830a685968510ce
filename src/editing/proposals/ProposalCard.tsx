import type { ReactNode } from 'react';
import type { SpliceProposal } from '../../core/contracts/editing.ts';
import { useTexts } from '../../translations/useTexts.ts';
import './proposals.css';

interface Props {
  readonly title: string;
  readonly place?: string;
  readonly proposal: Pick<SpliceProposal, 'state' | 'conflicts'>;
  /** Buttons for the proposal. */
  readonly children: ReactNode;
}

/** A proposal with its state. Shows its conflicts while it is still open. */
export function ProposalCard({ title, place, proposal: { state, conflicts }, children }: Props) {
  const { t, tFirst } = useTexts();
  const isOpen = state === 'OPEN';
  return (
    <article tabIndex={-1}>
      <div className="heading">
        <h3>{title}</h3>
        <span className={`badge ${isOpen ? 'pending' : ''}`}>{t(`editing.proposalStates.${state}`)}</span>
      </div>
      {place && <p>{place}</p>}
      {isOpen &&
        conflicts.map((code) => (
          <p key={code} className="field-error">
            {tFirst([`errors.${code}`]) ?? code}
          </p>
        ))}
      {children}
    </article>
  );
}
