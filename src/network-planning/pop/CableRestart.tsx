import { RotateCcw } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import type { PopWorkspace } from '../../core/contracts/networkPlanning.ts';
import { ConfirmDialog } from '../../core/ui/ConfirmDialog.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import { useFibreWrite } from '../../editing/writing/useFibreWrite.ts';
import { excludeCable } from '../../splice-plans/includeCable.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { PlanningErrorBanner } from '../PlanningErrorBanner.tsx';
import { listOpenTubes } from './popCable.ts';
import type { StepProps } from './StepProps.ts';

interface Props extends Pick<StepProps, 'place' | 'cable' | 'popCable'> {
  readonly plan: NonNullable<PopWorkspace['plan']>;
  /** Another way to change it, beside this one. */
  readonly children: ReactNode;
}

/** Takes back all that a POP's draft has settled for a cable, so that it can be planned anew. */
export function CableRestart({ place, cable, popCable, plan, children }: Props) {
  const { t } = useTexts();
  const write = useFibreWrite();
  const [isAsking, setIsAsking] = useState(false);
  const { tubes, placed } = popCable;
  const unallocated = listOpenTubes(popCable).length;
  const assigned = placed.size;

  function restart() {
    setIsAsking(false);
    const planned = {
      kind: 'Pop',
      projectId: place.projectId,
      planId: plan.id,
      connectionId: cable.id,
    } as const;
    write.mutate(excludeCable(planned, plan.version));
  }

  return (
    <>
      <div className="actions">
        {children}
        <RunButton isRunning={write.isPending} onClick={() => setIsAsking(true)}>
          <RotateCcw size={20} aria-hidden />
          {t('popCheckbox.restart')}
        </RunButton>
      </div>
      {write.isPending && <SavingNote />}
      <PlanningErrorBanner error={write.error} />
      {isAsking && (
        <ConfirmDialog
          title={t('popCheckbox.restart')}
          onCancel={() => setIsAsking(false)}
          onConfirm={restart}
        >
          <p>
            {t('reziz.allocationCounts', {
              assigned,
              reserved: tubes.length - assigned - unallocated,
              unallocated,
            })}
          </p>
        </ConfirmDialog>
      )}
    </>
  );
}
