import { ImpactPreviewPanel } from './ImpactPreviewPanel.tsx';
import type { EngineeringWork } from './useEngineeringAction.ts';

interface Props<Wish> {
  readonly work: EngineeringWork<Wish>;
  readonly isBrief?: boolean;
  /** Whether the form's input isn't part of the saved action and therefore stays. */
  readonly keepsInput?: boolean | undefined;
}

/** Shows the impact that was checked for an editor or a task, if there is one. */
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
