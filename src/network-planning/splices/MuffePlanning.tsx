import { ArrowLeft } from 'lucide-react';
import { type ReactNode, useEffect, useMemo, useRef, useState } from 'react';
import type { MuffeWorkspace } from '../../core/contracts/networkPlanning.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { InlineCableForm } from '../creation/InlineCableForm.tsx';
import { indexTubes } from './indexWorkspace.ts';
import { KvzBundleActivation } from './KvzBundleActivation.tsx';
import { MuffeFeeder } from './MuffeFeeder.tsx';
import { MuffeFeederChoice } from './MuffeFeederChoice.tsx';
import { MuffeReserves } from './MuffeReserves.tsx';
import { MuffeSavePanel } from './MuffeSavePanel.tsx';
import { listFeeders } from './muffePlanState.ts';
import { PlanningObjectChooser } from './PlanningObjectChooser.tsx';
import { SavedMuffePairs } from './SavedMuffePairs.tsx';
import { useMuffeDraft } from './useMuffeDraft.ts';

/** What takes the place of the plan while it is answered. */
export type MuffeQuestion = 'kvz' | 'muffen' | 'feeder' | 'trunk' | 'active' | 'reserves';

interface Props {
  readonly projectId: string;
  readonly muffeId: string;
  readonly workspace: MuffeWorkspace;
  /** Gives what the server has now, unless it can't be read. */
  readonly reload: () => Promise<MuffeWorkspace | undefined>;
}

/** The plan of a closure as long as it can be edited here. */
export function MuffePlanning({ projectId, muffeId, workspace, reload }: Props) {
  const { t } = useTexts();
  const tubes = useMemo(() => indexTubes(workspace), [workspace]);
  const planning = useMuffeDraft({ projectId, muffeId, workspace, tubes });
  const { draft, openPlace, change } = planning;
  const [question, ask] = useState<MuffeQuestion>();
  const content = useRef<HTMLDivElement>(null);
  const shown = useRef(question);
  useEffect(() => {
    if (shown.current === question) return;
    shown.current = question;
    content.current?.focus();
  }, [question]);
  const feeder = workspace.cables.find(({ id }) => id === draft.feeder);

  function chooseFarPoint(targetKind: 'kvz' | 'muffen', farPoint: string) {
    const feeders = listFeeders(workspace.cables, { ownerId: muffeId, targetKind, farPoint });
    openPlace({ targetKind, farPoint, feeder: feeders.length === 1 ? (feeders[0]?.id ?? '') : '' });
    ask(undefined);
  }

  const questions: Readonly<Record<MuffeQuestion, () => ReactNode>> = {
    kvz: () => (
      <PlanningObjectChooser projectId={projectId} kind="kvz" onChoose={(id) => chooseFarPoint('kvz', id)} />
    ),
    muffen: () => (
      <PlanningObjectChooser
        projectId={projectId}
        kind="muffen"
        onChoose={(id) => chooseFarPoint('muffen', id)}
      />
    ),
    feeder: () => (
      <InlineCableForm
        projectId={projectId}
        context={`${muffeId}feeder`}
        source={{ type: 'MUFFE', id: muffeId }}
        target={{ type: draft.targetKind === 'kvz' ? 'KVZ' : 'MUFFE', id: draft.farPoint }}
        onDone={({ id }) => {
          openPlace({ feeder: id });
          ask(undefined);
        }}
        onCancel={() => ask(undefined)}
      />
    ),
    trunk: () => (
      <InlineCableForm
        projectId={projectId}
        context={`${muffeId}trunk`}
        source={{ type: 'MUFFE', id: muffeId }}
        onDone={() => ask(undefined)}
        onCancel={() => ask(undefined)}
      />
    ),
    active: () =>
      feeder && <KvzBundleActivation projectId={projectId} cable={feeder} onDone={() => ask(undefined)} />,
    reserves: () => (
      <MuffeReserves
        muffeId={muffeId}
        workspace={workspace}
        tubes={tubes}
        draft={draft}
        onChange={change}
        onDone={() => ask(undefined)}
      />
    ),
  };

  const hasOwnWayBack = question === 'feeder' || question === 'trunk';
  return (
    <div ref={content} tabIndex={-1} className="muffe-planning">
      {question ? (
        <>
          {!hasOwnWayBack && (
            <button type="button" className="back" onClick={() => ask(undefined)}>
              <ArrowLeft size={20} aria-hidden />
              {t('back')}
            </button>
          )}
          {questions[question]()}
        </>
      ) : (
        <>
          <MuffeFeederChoice
            muffeId={muffeId}
            workspace={workspace}
            tubes={tubes}
            draft={draft}
            onOpen={openPlace}
            onAsk={ask}
          />
          {feeder && (
            <MuffeFeeder
              key={feeder.id}
              projectId={projectId}
              muffeId={muffeId}
              feeder={feeder}
              workspace={workspace}
              tubes={tubes}
              draft={draft}
              onChange={change}
              onAsk={ask}
            />
          )}
          <SavedMuffePairs muffeId={muffeId} workspace={workspace} />
          <MuffeSavePanel
            projectId={projectId}
            muffeId={muffeId}
            workspace={workspace}
            tubes={tubes}
            planning={planning}
            reload={reload}
            onAsk={ask}
          />
        </>
      )}
    </div>
  );
}
