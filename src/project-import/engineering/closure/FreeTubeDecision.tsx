import { useState } from 'react';
import type { UnallocatedTubeSet } from '../../../core/contracts/engineeringWorkspace.ts';
import { DecimalField } from '../../../core/ui/DecimalField.tsx';
import { RunButton } from '../../../core/ui/RunButton.tsx';
import { useTexts } from '../../../translations/useTexts.ts';
import { CableSelect } from '../../shared/CableSelect.tsx';
import { useEdits } from '../../shared/useEdits.ts';
import { useRowEdits } from '../../shared/useRowEdits.ts';
import { HeldImpact } from '../HeldImpact.tsx';
import { useEngineeringAction } from '../useEngineeringAction.ts';
import { type ClosurePart, groupOf } from './ClosurePart.ts';
import {
  keepAsReserve,
  spliceOnto,
  suggestTarget,
  type TargetFields,
  tubeLimits,
} from './describeSplices.ts';

interface Props extends ClosurePart {
  readonly set: UnallocatedTubeSet;
}

/** Keeps the free tubes of one cable in reserve, or splices them onto another cable. */
export function FreeTubeDecision({ set, muffe, connected, editor }: Props) {
  const { t } = useTexts();
  const key = `tubes:${muffe.id}:${set.cableId}`;
  const tubes = useRowEdits(
    key,
    set.tubes.map((tube) => ({ tube, isChosen: true })),
    ({ tube }) => tube,
  );
  const target = useEdits<TargetFields>(`${key}:target`, { targetCableId: '', start: undefined });
  const [isSpliceShown, setSpliceShown] = useState(false);
  const targets = connected.filter(({ id }) => id !== set.cableId);
  const chosen = tubes.rows
    .filter(({ isChosen }) => isChosen)
    .map(({ tube }) => tube)
    .sort((a, b) => a - b);
  const { targetCableId } = target.fields;
  const suggested = suggestTarget(
    muffe,
    targets.filter(({ id }) => targetCableId === '' || id === targetCableId),
    chosen.length,
  );
  const targetCable = suggested?.cable;
  const start = target.fields.start ?? String(suggested?.start ?? 1);

  const work = useEngineeringAction<'reserve' | 'splice'>({
    ...editor,
    groupId: groupOf({ muffe, editor }),
    build: (wish) => {
      if (chosen.length === 0) return 'validation';
      return wish === 'reserve'
        ? keepAsReserve(muffe.id, set.cableId, chosen)
        : spliceOnto(muffe.id, set.cableId, chosen, targetCable, start);
    },
    forgetSent() {
      tubes.forgetSent();
      target.forgetSent();
    },
  });
  const canCheck = work.canSend && chosen.length > 0;

  function editTarget(change: Partial<TargetFields>) {
    target.edit(change);
    work.drop();
  }

  return (
    <>
      <div className="import-tube-chips">
        {tubes.rows.map(({ tube, isChosen }) => (
          <label key={tube}>
            <input
              type="checkbox"
              checked={isChosen}
              onChange={({ target: { checked } }) => {
                tubes.edit(tube, { isChosen: checked });
                work.drop();
              }}
            />
            {set.tubePrefix} {tube}
          </label>
        ))}
      </div>
      <div className="actions">
        <RunButton
          className={isSpliceShown || work.impact ? undefined : 'primary'}
          disabled={!canCheck}
          onClick={() => void work.check('reserve')}
        >
          {t('projectImport.engineering.actions.makeLocalMuffeReserveNoEvs')} ({chosen.length})
        </RunButton>
        {targets.length > 0 && (
          <RunButton
            aria-expanded={isSpliceShown}
            disabled={!canCheck}
            onClick={() => {
              setSpliceShown(!isSpliceShown);
              work.drop();
            }}
          >
            {t('projectImport.engineering.actions.assignMuffeSplice')}
          </RunButton>
        )}
      </div>
      {isSpliceShown && targets.length > 0 && (
        <div className="import-tube-target">
          <CableSelect
            label={t('projectImport.engineering.fields.outgoingCable')}
            value={targetCable?.id ?? ''}
            cables={targets.map(({ id, designation, rezizCount, toLabel }) => ({
              id,
              label: `${designation} (${rezizCount} Fs${toLabel && ` → ${toLabel}`})`,
            }))}
            onChange={(id) => editTarget({ targetCableId: id })}
          />
          <DecimalField
            label={t('projectImport.engineering.fields.startingTargetBd')}
            limits={tubeLimits}
            value={start}
            // The number belongs to the shown cable, even if another one would be suggested later.
            onChange={(typed) => editTarget({ start: typed, targetCableId: targetCable?.id ?? '' })}
          />
          <RunButton
            className={work.impact ? undefined : 'primary'}
            disabled={!canCheck}
            onClick={() => void work.check('splice')}
          >
            {t('projectImport.engineering.actions.checkImpact')}
          </RunButton>
        </div>
      )}
      {work.errorText && <p role="alert">{work.errorText}</p>}
      <HeldImpact work={work} />
    </>
  );
}
