import { useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { ApiError } from '../../core/api/ApiError.ts';
import { sendWrite } from '../../core/api/serverWrite.ts';
import { TechnicalPreview } from '../../core/contracts/editing.ts';
import type { MuffeWorkspace } from '../../core/contracts/networkPlanning.ts';
import { nameTube } from '../../core/display/nameTube.ts';
import { ConfirmDialog } from '../../core/ui/ConfirmDialog.tsx';
import { editInfoQuery } from '../../editing/dialog/editObject.ts';
import { applyCorrection, previewCorrection } from '../../editing/dialog/editWrites.ts';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { nameFarEnds } from '../namePlanningCable.ts';
import { PlanningErrorBanner } from '../PlanningErrorBanner.tsx';
import type { TubeIndex } from './indexWorkspace.ts';

export type SavedSplice = MuffeWorkspace['assignments'][number];

interface Props {
  readonly projectId: string;
  readonly muffeId: string;
  readonly workspace: Pick<MuffeWorkspace, 'cables'>;
  readonly tubes: TubeIndex;
  /** Those that are still in the plan. */
  readonly splices: readonly SavedSplice[];
  readonly onClose: () => void;
  /** Once the plan has been read anew. */
  readonly onRemoved: () => void;
}

/** Asks before saved splices go out of a closure's draft again. */
export function SpliceRemoval(props: Props) {
  const { projectId, muffeId, workspace, tubes, splices, onClose, onRemoved } = props;
  const { t } = useTexts();
  const cache = useQueryClient();
  const { mutateAsync } = useServerWrite('correction');
  const [isBusy, setIsBusy] = useState(false);
  const [failure, setFailure] = useState<unknown>();

  function nameEnd(tubeId: string, number: number, side: 'source' | 'target'): string {
    const cableId = tubes.byId.get(tubeId)?.connectionId;
    const cable = workspace.cables.find(({ id }) => id === cableId);
    return [cable && nameFarEnds(cable, muffeId), nameTube(number, cable, side)].filter(Boolean).join(' · ');
  }

  async function remove({ id }: SavedSplice) {
    const object = { projectId, kind: 'SpliceAssignment', id } as const;
    const opening = crypto.randomUUID();
    const { row } = await cache.fetchQuery(editInfoQuery(object, opening));
    const reason = t('planningFlow.changePlacement');
    const input = { version: row.version, changes: { delete: true }, reason, sourceCorrection: false };
    const preview = TechnicalPreview.parse(await sendWrite(previewCorrection(object, input)));
    const [blocker] = preview.blockers;
    if (blocker) throw new ApiError(409, blocker);
    await mutateAsync(applyCorrection(object, opening, input, preview.token));
  }

  async function removeAll() {
    setIsBusy(true);
    setFailure(undefined);
    try {
      for (const splice of splices) await remove(splice);
      onRemoved();
    } catch (error) {
      setFailure(error);
    } finally {
      setIsBusy(false);
    }
  }

  return (
    <ConfirmDialog
      title={t('planningFlow.takeOut')}
      busy={isBusy}
      onConfirm={() => void removeAll()}
      onCancel={onClose}
    >
      <ul className="rows">
        {splices.map(({ id, sourceTubeId, sourceTube, targetTubeId, targetTube }) => (
          <li key={id}>
            {nameEnd(sourceTubeId, sourceTube.number, 'source')} →{' '}
            {nameEnd(targetTubeId, targetTube.number, 'target')}
          </li>
        ))}
      </ul>
      {isBusy && <SavingNote />}
      <PlanningErrorBanner error={failure} />
    </ConfirmDialog>
  );
}
