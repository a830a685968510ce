import { useState } from 'react';
import type { UnallocatedTubeSet } from '../../../core/contracts/engineeringWorkspace.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import { CableSelect } from '../../shared/CableSelect.tsx';
import type { ClosurePart } from './ClosurePart.ts';
import { chooseTubeSet } from './describeSplices.ts';
import { FreeTubeDecision } from './FreeTubeDecision.tsx';

interface Props extends ClosurePart {
  readonly askBefore: (step: () => void) => void;
}

/** Shows the tubes that end at the closure without a splice, one cable at a time. */
export function FreeTubes({ askBefore, ...part }: Props) {
  const { t } = useTexts();
  const { muffe, editor } = part;
  const free = (muffe.unallocatedTubes ?? []).filter(({ tubes }) => tubes.length > 0);
  /** The shown cable with its tubes as last listed. */
  const [shown, setShown] = useState<UnallocatedTubeSet>();
  /** Counts the saves. Part of the form's key, so that saved input is discarded. */
  const [saves, setSaves] = useState(0);
  const isListed = free.some(({ cableId }) => cableId === shown?.cableId);
  // If a colleague has decided about all of the cable's tubes, the user's own decision is refused. The cable stays with
  // the error message until the user chooses another one.
  const sets = shown && !isListed ? [{ ...shown, tubes: [] }, ...free] : free;
  const set = sets.find(({ cableId }) => cableId === shown?.cableId) ?? chooseTubeSet(sets, editor.groupId);
  if (!set) return null;
  if (set !== shown && free.includes(set)) setShown(set);
  return (
    <section className="import-closure-part">
      <h4>
        {t('projectImport.engineering.editors.unallocatedTubesTitle', {
          cable: set.cableLabel,
          prefix: set.tubePrefix,
        })}
      </h4>
      {sets.length > 1 && (
        <CableSelect
          label={t('projectImport.engineering.fields.incomingCable')}
          value={set.cableId}
          cables={sets.map(({ cableId, cableLabel, rezizCount, tubes, tubePrefix }) => ({
            id: cableId,
            label: `${cableLabel} (${rezizCount} Fs) — ${tubes.length} ${tubePrefix}`,
          }))}
          onChange={(cableId) => askBefore(() => setShown(sets.find((one) => one.cableId === cableId)))}
        />
      )}
      <FreeTubeDecision
        key={`${set.cableId} ${saves}`}
        {...part}
        set={set}
        editor={{
          ...editor,
          onApplied(...answer) {
            setSaves(saves + 1);
            setShown(undefined);
            editor.onApplied(...answer);
          },
        }}
      />
    </section>
  );
}
