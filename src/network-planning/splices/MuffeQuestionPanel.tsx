import { ArrowLeft } from 'lucide-react';
import type { ReactNode } from 'react';
import { useTexts } from '../../translations/useTexts.ts';
import { InlineCableForm } from '../creation/InlineCableForm.tsx';
import { KvzTubeActivation } from './KvzTubeActivation.tsx';
import { MuffeReserves } from './MuffeReserves.tsx';
import { openFarPoint } from './muffePlanState.ts';
import type { MuffePlanningProps, MuffeQuestion } from './muffeWorkspaceProps.ts';
import { PlanningObjectChooser } from './PlanningObjectChooser.tsx';

interface Props extends MuffePlanningProps {
  readonly question: MuffeQuestion;
}

/** Replaces the plan until the user has answered the question or cancelled. */
export function MuffeQuestionPanel({ question, ...props }: Props) {
  const { projectId, muffeId, workspace, planning, feeder, onAsk } = props;
  const { targetKind, farPoint } = planning.draft;
  const here = { type: 'MUFFE', id: muffeId } as const;
  const goBack = () => onAsk(undefined);

  switch (question) {
    case 'kvz':
    case 'muffen':
      return (
        <WithWayBack onBack={goBack}>
          <PlanningObjectChooser
            projectId={projectId}
            kind={question}
            exceptId={muffeId}
            onChoose={(id) => {
              const place = { targetKind: question, farPoint: id };
              planning.openPlace(openFarPoint(workspace.cables, muffeId, place));
              goBack();
            }}
          />
        </WithWayBack>
      );
    case 'feeder':
      return (
        <InlineCableForm
          projectId={projectId}
          context={`${muffeId}feeder${farPoint}`}
          source={here}
          target={{ type: targetKind === 'kvz' ? 'KVZ' : 'MUFFE', id: farPoint }}
          onDone={({ id }) => {
            planning.openPlace({ feeder: id });
            goBack();
          }}
          onCancel={goBack}
        />
      );
    case 'trunk':
      return (
        <InlineCableForm
          projectId={projectId}
          context={`${muffeId}trunk`}
          source={here}
          onDone={goBack}
          onCancel={goBack}
        />
      );
    case 'active':
      return (
        <WithWayBack onBack={goBack}>
          <KvzTubeActivation
            projectId={projectId}
            cable={feeder}
            hereId={muffeId}
            cables={workspace.cables}
            onDone={goBack}
          />
        </WithWayBack>
      );
    case 'reserves':
      return (
        <WithWayBack onBack={goBack}>
          <MuffeReserves {...props} />
        </WithWayBack>
      );
  }
}

function WithWayBack({ onBack, children }: { readonly onBack: () => void; readonly children: ReactNode }) {
  const { t } = useTexts();
  return (
    <>
      <button type="button" className="way-back" onClick={onBack}>
        <ArrowLeft size={20} aria-hidden />
        {t('planningFlow.steps.splice')}
      </button>
      {children}
    </>
  );
}
