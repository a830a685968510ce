/*
 * Collects the fields of a new splice proposal, checks them against the input contract and posts
 * them to the plan's proposals. What the user types goes into a kept input, from which the parsed
 * input is derived on each render; only the parsed form is sent. The write carries a search that
 * looks for the same place in the plan's list. Once the proposal is stored, the form closes,
 * unless the user has typed something newer meanwhile: then it stays open and names the stored
 * one.
 */
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { type ApiPath, apiPath } from '../../core/api/apiPath.ts';
import { searchAllIn } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readAllQuery } from '../../core/api/readQuery.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { type FieldValues, SpliceProposal, SpliceProposalInput } from '../../core/contracts/editing.ts';
import type { Version } from '../../core/contracts/fields.ts';
import { ariaDisabledWhile } from '../../core/ui/ariaDisabledWhile.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { SavingForm } from '../../core/ui/SavingForm.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { EditField } from '../dialog/EditField.tsx';
import { editInfoQuery } from '../dialog/editObject.ts';
import { CreatedNote, type CreatedRecord } from '../forms/CreatedNote.tsx';
import { useKeptInput } from '../forms/useKeptInput.ts';
import { useServerWrite } from '../writing/useServerWrite.ts';
import { ValidationAlert } from '../writing/ValidationAlert.tsx';
import { nameProposedPlace } from './nameProposedPlace.ts';

interface Props {
  readonly plan: { readonly projectId: string; readonly id: string; readonly version: Version };
  /** Path of the plan's proposals. */
  readonly path: ApiPath;
  readonly isOpen: boolean;
  readonly onClose: () => void;
}

/**
 * The keys serve as the list of fields, in the order shown, and the values as the baseline for
 * "nothing typed yet".
 */
const newProposal: FieldValues = {
  sourceTubeId: '',
  evsNumber: 1,
  cassetteNumber: 1,
  positionCode: 'A',
  sourceKey: '',
};

/** Adds a proposal. If the form is closed without saving, its input is kept. */
export function ProposalForm({ plan, path, isOpen, onClose }: Props) {
  const { t } = useTexts();
  // The plan's id is part of the key, so input for one plan doesn't turn up in another. The last
  // function tells whether there is anything worth keeping: with evsNumber changed from 1 to 3,
  // one entry differs and it returns true.
  const [values, setValues, forgetSent] = useKeptInput(
    `proposal:${plan.id}/new`,
    () => newProposal,
    (typed) => Object.entries(newProposal).some(([name, value]) => typed[name] !== value),
  );
  // Problems are marked only after the first attempt to save, so an untouched form shows no
  // errors.
  const [wasSent, setWasSent] = useState(false);
  const [created, setCreated] = useState<CreatedRecord>();
  const write = useServerWrite('correction');
  // The choices come from the plan's edit info, since the proposal itself doesn't exist yet.
  // Nothing is fetched while the form is closed.
  const info = useQuery({ ...editInfoQuery({ ...plan, kind: 'SplicePlan' }), enabled: isOpen });
  // An empty sourceKey is passed as undefined, so it counts as left out. The version is the
  // plan's.
  const input = SpliceProposalInput.safeParse({
    ...values,
    sourceKey: values.sourceKey || undefined,
    version: plan.version,
  });

  function save() {
    // Must come before the check below, or an invalid form would return without showing why.
    setWasSent(true);
    if (!input.success) return;
    const sent = input.data;
    // Taken from what is sent, because the fields stay editable during the write: if 3 was sent
    // and 4 is typed since, the note must still say EVS 3.
    const name = nameProposedPlace(sent);
    setCreated(undefined);
    write.mutate(recordProposal(plan, path, sent), {
      isCreation: true,
      createdName: name,
      onStored() {
        const isAll = forgetSent();
        // What was typed since belongs to the next proposal.
        if (!isAll) setCreated({ name });
        return isAll;
      },
      onSuccess() {
        // The component stays mounted while closed, so without this reset the next proposal would
        // start with its problems marked.
        setWasSent(false);
        onClose();
      },
    });
  }

  // These returns have to stay below the hooks, which React needs in the same order on each
  // render.
  if (!isOpen) return null;
  if (!info.data) return <QueryState query={info} />;
  const { choices } = info.data;
  return (
    <SavingForm
      className="panel stack"
      isSaving={write.isPending}
      onSubmit={save}
      fields={Object.keys(newProposal).map((name) => (
        <EditField
          key={name}
          name={name}
          value={values[name]}
          kind="SpliceProposal"
          choices={choices[name]}
          projectId={plan.projectId}
          planId={plan.id}
          values={values}
          isInvalid={wasSent && input.error?.issues.some(({ path }) => path[0] === name) === true}
          onChange={(value) => setValues((current) => ({ ...current, [name]: value }))}
        />
      ))}
    >
      <ValidationAlert invalid={wasSent && !input.success}>
        <ErrorAlert error={write.error} />
      </ValidationAlert>
      <CreatedNote created={created} />
      <div className="actions">
        <RunButton type="submit" className="primary" isRunning={write.isPending}>
          {write.isPending ? t('saving') : t(created ? 'lateSuccess.createAnother' : 'editing.addProposal')}
        </RunButton>
        <button type="button" onClick={onClose} {...ariaDisabledWhile(write.isPending)}>
          {t('cancel')}
        </button>
      </div>
    </SavingForm>
  );
}

/**
 * Creates the write for a proposal. Its search finds the proposal after a lost answer, so that a retry doesn't add
 * it again.
 */
function recordProposal({ projectId, id }: Props['plan'], path: ApiPath, input: SpliceProposalInput) {
  // A row counts as the sent proposal if all three parts of the place agree, such as 3, 1 and A.
  // The tube isn't compared.
  const { evsNumber, cassetteNumber, positionCode } = input;
  const search = searchAllIn(
    readAllQuery(queryKeys.proposals(id, 'all'), path, SpliceProposal),
    (row) =>
      row.evsNumber === evsNumber &&
      row.cassetteNumber === cassetteNumber &&
      row.positionCode === positionCode,
  );
  return serverWrite<SpliceProposalInput>('POST', path, input, search, {
    versionOf: apiPath`/projects/${projectId}/splice-plans/${id}`,
  });
}
