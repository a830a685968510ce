import type { ReactNode } from 'react';
import { softHyphens } from '../../core/display/softHyphens.ts';
import { ariaDisabledWhile } from '../../core/ui/ariaDisabledWhile.ts';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import type { KvzTicks, Tickable } from './useKvzTicks.ts';

interface Props {
  readonly ticks: KvzTicks;
  readonly what: Tickable;
  readonly label: string;
  readonly disabled?: boolean;
  /** Who checked the item. Replaced by a note while a change is being saved. */
  readonly children?: ReactNode;
}

export function KvzTick({ ticks, what, label, disabled, children }: Props) {
  const isSaving = ticks.isSaving(what);
  return (
    <label className="check">
      <input
        type="checkbox"
        checked={ticks.isTicked(what)}
        disabled={disabled}
        onChange={({ target }) => ticks.tick(what, target.checked)}
        {...ariaDisabledWhile(isSaving)}
      />
      <span>
        {softHyphens(label)}
        {isSaving ? <SavingNote>{children}</SavingNote> : children}
      </span>
    </label>
  );
}
