/*
 * Lists a plan's splice proposals page by page and holds the form that adds one. The list and the
 * form use the same path, the one for reading and the other for posting. The panel owns whether
 * the form is open; the form reports back through onClose, after cancelling as well as after
 * saving. Each row is a card with edit tools that depend on the proposal's state.
 */
import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { Plus } from 'lucide-react';
import { useState } from 'react';
import { apiPath, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { type SpliceProposal, SpliceProposalPage } from '../../core/contracts/editing.ts';
import type { Version } from '../../core/contracts/fields.ts';
import { nameListedRecord } from '../../core/display/nameListedRecord.ts';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { useProjectCables } from '../cables/useProjectCables.ts';
import { ObjectEditTools } from '../dialog/ObjectEditTools.tsx';
import { nameProposedPlace } from './nameProposedPlace.ts';
import { ProposalCard } from './ProposalCard.tsx';
import { ProposalForm } from './ProposalForm.tsx';
import './proposals.css';

interface Props {
  readonly projectId: string;
  readonly planId: string;
  /** Version of the plan. */
  readonly version: Version;
}

/** The splices that the source documents suggest for a draft. Users accept or dismiss each of them. */
export function SpliceProposalsPanel({ projectId, planId, version }: Props) {
  const { t } = useTexts();
  const [page, setPage] = useState(1);
  // 'closed' differs from 'untouched' so that the button takes the focus after the form was
  // closed, but not when the panel first appears.
  const [formState, setFormState] = useState<'untouched' | 'open' | 'closed'>('untouched');
  const path = apiPath`/projects/${projectId}/splice-proposals/${planId}`;
  // The page is part of the key, so each page is an entry of its own. The previous page stays
  // visible while the next one loads; otherwise the list would vanish at each turn.
  const proposals = useQuery({
    ...readQuery(queryKeys.proposals(planId, page), withQuery(path, { page }), SpliceProposalPage),
    placeholderData: keepPreviousData,
  });
  // The form stays mounted while closed, and its key gives another plan a new instance, so notes
  // and marks from one plan don't carry over.
  return (
    <section className="proposals">
      <div className="heading">
        <h2>{t('editing.proposals')}</h2>
        {formState !== 'open' && (
          <button
            ref={formState === 'closed' ? takeFocus : undefined}
            type="button"
            onClick={() => setFormState('open')}
          >
            <Plus size={20} aria-hidden />
            {t('editing.addProposal')}
          </button>
        )}
      </div>
      <p className="soft">{t('editing.proposalHint')}</p>
      <ProposalForm
        key={planId}
        plan={{ projectId, id: planId, version }}
        path={path}
        isOpen={formState === 'open'}
        onClose={() => setFormState('closed')}
      />
      <PagedList query={proposals} page={page} onPage={setPage} empty={null}>
        {(rows) => (
          <div className="panel">
            {rows.map((proposal) => (
              <Proposal key={proposal.id} projectId={projectId} proposal={proposal} />
            ))}
          </div>
        )}
      </PagedList>
    </section>
  );
}

interface ProposalProps {
  readonly projectId: string;
  readonly proposal: SpliceProposal;
}

function Proposal({ projectId, proposal }: ProposalProps) {
  const { t } = useTexts();
  // Passed on to name the source tube in the card's title.
  const cables = useProjectCables(projectId);
  const { id, state, sourceLabel } = proposal;
  return (
    <ProposalCard
      title={nameListedRecord(
        { kind: 'CableTube', label: sourceLabel },
        t('editing.objects.CableTube'),
        cables,
      )}
      place={nameProposedPlace(proposal)}
      proposal={proposal}
    >
      <ObjectEditTools projectId={projectId} kind="SpliceProposal" id={id} canEdit={state === 'OPEN'} />
    </ProposalCard>
  );
}

/**
 * A callback ref, called with the button when it appears and with null when it goes. It is defined
 * outside the component to stay the same function: a new one on each render would be called again
 * each time and pull the focus back to the button.
 */
function takeFocus(button: HTMLButtonElement | null) {
  button?.focus();
}
