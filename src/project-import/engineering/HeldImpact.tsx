import { ImpactPreviewPanel } from './ImpactPreviewPanel.tsx';
import type { EngineeringWork } from './useEngineeringAction.ts';

interface Props<Wish> {
  readonly work: EngineeringWork<Wish>;
  readonly isBrief?: boolean;
  /** What is saved isn't what is typed, so that this stays. */
  readonly keepsInput?: boolean | undefined;
}

/** The impact that an editor or a task has asked for, while there is one. */
export function HeldImpact<Wish>({ work, isBrief, keepsInput }: Props<Wish>) {
  const { impact, confirmOverwrite, setConfirmOverwrite, save, drop, canSend, isBusy } = work;
  if (!impact) return null;
  return (
    <ImpactPreviewPanel
      impact={impact}
      confirmOverwrite={confirmOverwrite}
      onConfirmOverwriteChange={setConfirmOverwrite}
      onApply={() => void save(keepsInput)}
      onCancel={drop}
      busy={isBusy}
      canApply={canSend}
      isBrief={isBrief}
    />
  );
}
