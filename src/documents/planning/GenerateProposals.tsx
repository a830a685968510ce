import { useState } from 'react';
import { apiPath } from '../../core/api/apiPath.ts';
import type { PrepareSearch } from '../../core/api/findWritten.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { sendWrite, serverWrite } from '../../core/api/serverWrite.ts';
import {
  type PlanningGenerateInput,
  type PlanningOwners,
  PlanningPreview,
  type PlanningPreviewInput,
} from '../../core/contracts/documentPlanning.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { isStaleWrite } from '../../editing/forms/useVersionedForm.ts';
import type { Reason } from '../../editing/reason/useReason.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { joinNames, nameOwner } from './names.ts';
import { PreviewCard } from './PreviewCard.tsx';
import { SourceSelect } from './SourceSelect.tsx';
import { SPLICE_PLANNING, SPLICE_PREVIEW } from './useProposalWrites.ts';

interface Props {
  readonly projectId: string;
  /** One page of the closures and POPs to choose from. */
  readonly owners: PlanningOwners | undefined;
  readonly reason: Reason;
  readonly onGenerated: () => void;
}

interface Previewed {
  readonly input: PlanningPreviewInput;
  readonly preview: PlanningPreview;
}

/** Proposes splices for one closure or POP, based on an applied import. */
export function GenerateProposals({ projectId, owners, reason, onGenerated }: Props) {
  const { t } = useTexts();
  const [owner, setOwner] = useState('');
  const [applicationId, setApplicationId] = useState('');
  const [previewed, setPreviewed] = useState<Previewed>();
  const preview = useServerWrite('preview', { name: SPLICE_PREVIEW });
  const write = useServerWrite('everything', { name: SPLICE_PLANNING, onAnswer: reason.markUsed });
  const choices = listOwners(owners);
  const chosen = choices.find(({ value }) => value === owner);
  const isBusy = preview.isPending || write.isPending;
  // Whether a preview is for the current choice, which the user may have changed while the preview was loading.
  const isAsked = ({ input }: Previewed) =>
    input.ownerId === chosen?.input.ownerId && input.applicationId === applicationId;

  function change(set: (value: string) => void, value: string) {
    set(value);
    setPreviewed(undefined);
    preview.reset();
    write.reset();
  }

  function look() {
    if (!chosen || applicationId === '') return;
    const input = { ...chosen.input, applicationId };
    write.reset();
    preview.mutate(askForPreview(projectId, input), {
      onSuccess: (answer) => setPreviewed({ input, preview: readAnswer(PlanningPreview, answer) }),
    });
  }

  function generate({ input, preview: { token } }: Previewed) {
    const path = apiPath`/projects/${projectId}/planning/generate`;
    const body = { ...input, token, reason: reason.text };
    const search = searchProposals(projectId, input);
    write.mutate(serverWrite<PlanningGenerateInput>('POST', path, body, search, longWork), {
      onSuccess: (_answer, isLate) => isLate || onGenerated(),
    });
  }

  return (
    <section className="panel">
      <div className="planning-fields">
        <label>
          {t('planning.owner')}
          <select value={chosen ? owner : ''} onChange={({ target }) => change(setOwner, target.value)}>
            <option value="">{t('topology.choose')}</option>
            {choices.map(({ value, label }) => (
              <option key={value} value={value}>
                {label}
              </option>
            ))}
          </select>
        </label>
        <SourceSelect
          projectId={projectId}
          value={applicationId}
          onChange={(id) => change(setApplicationId, id)}
        />
      </div>
      <div className="actions">
        <RunButton
          isRunning={preview.isPending}
          disabled={write.isPending || !chosen || applicationId === ''}
          onClick={look}
        >
          {t(isStaleWrite(write.error) ? 'editing.reload' : 'planning.preview')}
        </RunButton>
      </div>
      <ErrorAlert error={preview.error ?? write.error} />
      {write.isSuccess && (
        <p role="status" className="done-note">
          {t('saved')}
        </p>
      )}
      {previewed && isAsked(previewed) && (
        <PreviewCard
          projectId={projectId}
          preview={previewed.preview}
          reason={reason}
          isBusy={isBusy}
          onGenerate={() => generate(previewed)}
        />
      )}
    </section>
  );
}

const longWork = { timeoutMs: LONG_REQUEST_TIMEOUT_MS };

function askForPreview(projectId: string, input: PlanningPreviewInput) {
  const path = apiPath`/projects/${projectId}/planning/preview`;
  return serverWrite<PlanningPreviewInput>('POST', path, input, 'repeatable', longWork);
}

/**
 * Finds out after a lost answer whether the proposals were created: then a new preview contains an id for each of
 * them.
 */
function searchProposals(projectId: string, input: PlanningPreviewInput): PrepareSearch {
  return async () => async () => {
    const { candidates } = readAnswer(PlanningPreview, await sendWrite(askForPreview(projectId, input)));
    return candidates.every(({ existingId }) => existingId) ? candidates : undefined;
  };
}

function listOwners({ muffen, pops }: PlanningOwners = { muffen: [], pops: [], hasNext: false }) {
  return [
    ...muffen.map((muffe) => ({
      value: `Muffe:${muffe.id}`,
      label: nameOwner({ muffe }),
      input: { ownerType: 'Muffe' as const, ownerId: muffe.id },
    })),
    ...pops.map((pop) => ({
      value: `Pop:${pop.id}`,
      label: joinNames([nameOwner({ pop }), pop.address]),
      input: { ownerType: 'Pop' as const, ownerId: pop.id },
    })),
  ];
}
