import { useState } from 'react';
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
  const sets = muffe.unallocatedTubes ?? [];
  const [chosenId, setChosenId] = useState<string>();
  /** Counts the saves. Part of the form's key, so that saved input is discarded. */
  const [saves, setSaves] = useState(0);
  const set = sets.find(({ cableId }) => cableId === chosenId) ?? chooseTubeSet(sets, editor.groupId);
  if (!set || set.tubes.length === 0) return null;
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
          onChange={(cableId) => askBefore(() => setChosenId(cableId))}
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
            editor.onApplied(...answer);
          },
        }}
      />
    </section>
  );
}
