import { useState } from 'react';
import { apiPath, joinPaths } from '../../../core/api/apiPath.ts';
import { searchRowIn } from '../../../core/api/findWritten.ts';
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
  /** Once nothing is left in the form that isn't staged. */
  readonly onDone: () => void;
  readonly onStaged: (changeId: string) => void;
}

/** What was previewed, so that exactly this is staged. */
interface Reviewed {
  readonly input: TopologyInput;
  readonly answer: TopologyPreview;
  /** Ends the form once it is staged. */
  readonly then: AfterWrite;
}

/** One change of a cable's run, from the choice of its ends to the drafts that it needs. */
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
    // A preview saves nothing.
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
    // It was confirmed for the cable as it was.
    form.change({ orientationConfirmed: false });
  }

  function stageChange({ input, answer: { token }, then }: Reviewed) {
    const write = serverWrite<TopologyStageInput>(
      'POST',
      joinPaths(path, apiPath`/stage`),
      { ...input, token, confirmed: true },
      searchRowIn(
        technicalChangesQuery(projectId, 1),
        (change) =>
          change.state === 'DRAFT' &&
          change.mode === mode &&
          change.reason === input.reason &&
          change.connection.lineIdentifier === lineIdentifier,
      ),
      // The cable itself stays as it is.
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
    // Each step begins at its top, also for whoever reads on from there.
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
          // Whoever cancels is asked first.
          form={{ ...form, reload, discard: undefined }}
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
