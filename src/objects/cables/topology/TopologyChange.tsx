import { useState } from 'react';
import { apiPath, joinPaths } from '../../../core/api/apiPath.ts';
import { searchAllIn } from '../../../core/api/findWritten.ts';
import { serverWrite } from '../../../core/api/serverWrite.ts';
import type { CableConnection } from '../../../core/contracts/cables.ts';
import { Created } from '../../../core/contracts/created.ts';
import { readAnswer } from '../../../core/contracts/readAnswer.ts';
import {
  type TopologyInput,
  type TopologyMode,
  TopologyPreview,
  type TopologyStageInput,
} from '../../../core/contracts/technicalChanges.ts';
import { nameCableBesideEnds } from '../../../core/display/nameCable.ts';
import { cablePath } from '../../../editing/cables/cablePath.ts';
import { useCablesAt } from '../../../editing/cables/useCablesAt.ts';
import { type AfterWrite, useVersionedForm } from '../../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../../editing/forms/VersionedForm.tsx';
import type { ServerWriting } from '../../../editing/writing/useServerWrite.ts';
import { technicalChangesQuery } from '../../../splice-plans/technicalChangeQueries.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import { TopologyFailure } from './TopologyFailure.tsx';
import { TopologyFields } from './TopologyFields.tsx';
import { TopologyReview } from './TopologyReview.tsx';
import './topology.css';
import { startTopology, topologyContracts } from './topologyForm.ts';

interface Props {
  readonly cable: CableConnection;
  readonly mode: TopologyMode;
  readonly preview: ServerWriting;
  readonly stage: ServerWriting;
  readonly onCancel: () => void;
  /** Called when the change has been staged, unless the user has entered something else in the meantime. */
  readonly onDone: () => void;
  readonly onStaged: (changeId: string) => void;
}

/** The previewed input, kept so that exactly this input is staged. */
interface Reviewed {
  readonly input: TopologyInput;
  readonly answer: TopologyPreview;
  /** The form's callbacks, called with the outcome of the staging. */
  readonly then: AfterWrite;
}

/**
 * Corrects where a cable runs, or replaces it. The user fills in a form, checks a preview, and then stages the
 * change: the server prepares a draft for each plan that the change affects.
 */
export function TopologyChange(props: Props) {
  const { cable, mode, preview, stage, onCancel, onDone, onStaged } = props;
  const { t } = useTexts();
  const [reviewed, setReviewed] = useState<Reviewed>();
  const [labels, setLabels] = useState<Readonly<Record<string, string>>>({});
  const { projectId, lineIdentifier } = cable;
  const beside = useCablesAt(projectId, cable.ends[0]?.endpoint);
  const versionOf = cablePath(cable);
  const path = joinPaths(versionOf, apiPath`/topology`);

  const form = useVersionedForm({
    values: startTopology(cable, mode),
    version: cable.version,
    contract: topologyContracts[mode],
    keptAs: `topology/${cable.id}/${mode}`,
    // A preview saves nothing, so the form must not show "saved".
    write: { ...preview, isSuccess: false },
    send(input, then) {
      const previewPath = joinPaths(path, apiPath`/preview`);
      preview.mutate(serverWrite<TopologyInput>('POST', previewPath, input, 'repeatable', { versionOf }), {
        onSuccess(answer) {
          stage.reset();
          setReviewed({ input, answer: readAnswer(TopologyPreview, answer), then });
        },
        onError(error) {
          setReviewed(undefined);
          then.onError(error);
        },
      });
    },
    onSaved: onDone,
  });
  function reload() {
    form.reload();
    // The user confirmed the orientation for the cable's previous state.
    form.change({ orientationConfirmed: false });
  }

  function stageChange({ input, answer: { token }, then }: Reviewed) {
    const write = serverWrite<TopologyStageInput>(
      'POST',
      joinPaths(path, apiPath`/stage`),
      { ...input, token, confirmed: true },
      searchAllIn(
        technicalChangesQuery(projectId),
        (change) =>
          change.state === 'DRAFT' &&
          change.mode === mode &&
          change.reason === input.reason &&
          change.connection.lineIdentifier === lineIdentifier,
      ),
      // Staging doesn't change the cable itself, so its version stays the same.
      { versionOf, readVersion: () => input.version },
    );
    stage.mutate(write, {
      ...then,
      onSuccess(answer) {
        then.onSuccess(answer);
        onStaged(readAnswer(Created, answer).id);
      },
    });
  }

  return (
    // Each step scrolls to its top and takes the focus, so that screen readers continue there, too.
    <section
      key={reviewed ? 'review' : 'fields'}
      className="panel topology-change"
      tabIndex={-1}
      ref={beginHere}
    >
      <div>
        <h2>{t(`stage322.modes.${mode}`)}</h2>
        <p className="soft">{nameCableBesideEnds(cable, beside)}</p>
      </div>
      {reviewed ? (
        <TopologyReview
          cable={cable}
          {...reviewed}
          labels={labels}
          isBusy={preview.isPending || stage.isPending}
          error={stage.error}
          onStage={() => stageChange(reviewed)}
          onReload={form.submit}
          onBack={() => setReviewed(undefined)}
          onCancel={onCancel}
        />
      ) : (
        <VersionedForm
          form={{ ...form, reload }}
          keepsInputOnCancel
          saveLabel={t('editing.review')}
          onCancel={onCancel}
          showError={(error) => <TopologyFailure projectId={projectId} error={error} />}
        >
          <TopologyFields
            cable={cable}
            form={form}
            onLabel={(id, label) =>
              setLabels((known) => (known[id] === label ? known : { ...known, [id]: label }))
            }
          />
        </VersionedForm>
      )}
    </section>
  );
}

function beginHere(section: HTMLElement | null) {
  section?.focus({ preventScroll: true });
  section?.scrollIntoView();
}
