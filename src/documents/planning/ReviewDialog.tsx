import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { z } from 'zod';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import {
  type ListedProposal,
  ProposalContext,
  ProposalReviewInput,
} from '../../core/contracts/documentPlanning.ts';
import { uuid } from '../../core/contracts/fields.ts';
import { nameTube } from '../../core/display/nameTube.ts';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useCableNames } from '../../editing/cables/useCableNames.ts';
import { type AfterWrite, type FormWrite, useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { isReason } from '../../editing/reason/isReason.ts';
import { ReasonField } from '../../editing/reason/ReasonField.tsx';
import type { Reason } from '../../editing/reason/useReason.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { nameOwner } from './names.ts';
import { PositionChoice } from './PositionChoice.tsx';
import type { Review } from './useProposalWrites.ts';

interface Props {
  readonly projectId: string;
  readonly proposal: ListedProposal;
  /** The reason that was typed on the page. The dialog continues with it. */
  readonly reason: Reason;
  readonly write: FormWrite;
  readonly onAccept: (input: Review, then: AfterWrite) => void;
  readonly onClose: () => void;
}

const common = { ...ProposalReviewInput.pick({ version: true, reason: true }).shape, sourceTubeId: uuid };
/** The choices that each kind of proposal requires. */
const contracts: Readonly<Record<ListedProposal['proposalKind'], z.ZodType<Omit<Review, 'action'>>>> = {
  PAIR: z.object({ ...common, targetTubeId: uuid }),
  EVS: z.object({ ...common, evsId: uuid, cassetteId: uuid, positionId: uuid }),
  RESERVE: z.object(common),
};

/** Lets the user check and correct all parts of a proposal before accepting it. */
export function ReviewDialog(props: Props) {
  const { projectId, proposal, reason, write, onAccept, onClose } = props;
  const { t } = useTexts();
  const { proposalKind, planId, plan, version } = proposal;
  const path = apiPath`/projects/${projectId}/planning/context/${planId}`;
  const context = useQuery(readQuery(queryKeys.splicePlanning(projectId, path), path, ProposalContext));
  const [firstReason] = useState(reason.text);
  const form = useVersionedForm({
    values: {
      sourceTubeId: proposal.sourceTubeId,
      targetTubeId: proposal.targetTubeId ?? '',
      evsId: '',
      cassetteId: '',
      positionId: '',
      reason: firstReason,
    },
    version,
    contract: contracts[proposalKind],
    // The page already keeps the reason, which is the only text.
    keptAs: undefined,
    write,
    send: (input, then) => onAccept({ ...input, action: 'ACCEPT' }, then),
    onSaved: onClose,
  });
  const { values } = form;
  const tubes = context.data && <TubeOptions projectId={projectId} cables={context.data.cables} />;
  return (
    <VersionedForm
      form={form}
      dialog={{ title: nameOwner(plan), onClose }}
      saveLabel={t('planning.accept')}
      canSave={isReason(values.reason)}
    >
      <label>
        {t('planning.sourceTubeId')}
        <select {...form.text('sourceTubeId')} required>
          {tubes}
        </select>
      </label>
      {proposalKind === 'PAIR' && (
        <label>
          {t('planning.targetTubeId')}
          <select {...form.text('targetTubeId')} required>
            {tubes}
          </select>
        </label>
      )}
      <QueryState query={context} />
      {proposalKind === 'EVS' && (
        <PositionChoice projectId={projectId} proposal={proposal} value={values} onChange={form.change} />
      )}
      <ReasonField
        {...form.text('reason')}
        onChange={({ target }) => {
          form.change({ reason: target.value });
          reason.type(target.value);
        }}
      />
    </VersionedForm>
  );
}

interface OptionProps extends Pick<ProposalContext, 'cables'> {
  readonly projectId: string;
}

function TubeOptions({ projectId, cables }: OptionProps) {
  const { t } = useTexts();
  const nameCable = useCableNames(projectId, cables);
  return (
    <>
      <option value="">{t('topology.choose')}</option>
      {cables.flatMap((cable) =>
        cable.tubes.map(({ id, number }) => (
          <option key={id} value={id}>
            {nameCable(cable)} · {nameTube(number, cable)}
          </option>
        )),
      )}
    </>
  );
}
