import { type ReactNode, useRef } from 'react';
import { useReturningFocus } from '../../core/ui/useReturningFocus.ts';
import { SavingNote } from '../../editing/SavingNote.tsx';
import type { KvzTicks, Tickable } from './useKvzTicks.ts';

interface Props {
  readonly ticks: KvzTicks;
  readonly what: Tickable;
  readonly label: string;
  /** Who ticked it, once that is stored. */
  readonly children?: ReactNode;
}

export function KvzTick({ ticks, what, label, children }: Props) {
  const tick = useRef<HTMLLabelElement>(null);
  const isSaving = ticks.isSaving(what);
  useReturningFocus(tick, isSaving);
  return (
    <label ref={tick} className="check">
      <input
        type="checkbox"
        checked={ticks.isTicked(what)}
        disabled={isSaving}
        onChange={({ target }) => ticks.tick(what, target.checked)}
      />
      <span>
        {label}
        {isSaving ? <SavingNote>{children}</SavingNote> : children}
      </span>
    </label>
  );
}
