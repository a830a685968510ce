import { type FocusEvent, useEffect, useRef } from 'react';
import { FilterTabs } from '../core/ui/FilterTabs.tsx';
import { takeLostFocus } from '../core/ui/takeLostFocus.ts';
import { SavingBar } from './SavingBar.tsx';
import './tabRow.css';

interface Props<Value extends string> {
  readonly items: readonly { readonly value: Value; readonly label: string }[];
  readonly value: Value | '';
  readonly onChange: (value: Value) => void;
  /** While something is being written whose outcome is told below. */
  readonly isDisabled?: boolean;
  /** The same while something is only worked out. */
  readonly isAsking?: boolean;
}

/** More tabs than a phone has room for. */
export function TabRow<Value extends string>({
  items,
  value,
  onChange,
  isDisabled = false,
  isAsking = false,
}: Props<Value>) {
  const row = useRef<HTMLFieldSetElement>(null);
  const lastValue = useRef(value);
  // Whoever comes by a link sees where he is, and whom a finished step has led here goes on from its tab.
  useEffect(() => {
    const hasChanged = lastValue.current !== value;
    lastValue.current = value;
    const chosen = row.current?.querySelector<HTMLElement>('[aria-selected="true"]');
    if (value === '' || !chosen) return;
    chosen.scrollIntoView({ block: 'nearest', inline: 'center' });
    if (hasChanged) takeLostFocus(chosen);
  }, [value]);
  return (
    <>
      <fieldset ref={row} className="tab-row" disabled={isDisabled || isAsking} onFocus={showWhole}>
        <FilterTabs<Value | ''>
          items={items}
          value={value}
          onChange={(next) => next !== '' && onChange(next)}
        />
      </fieldset>
      <SavingBar isSaving={isDisabled} isAsking={isAsking} />
    </>
  );
}

/** Browsers leave a tab half outside that the keyboard has come to. Under a finger nothing may move. */
function showWhole({ target }: FocusEvent<HTMLElement>): void {
  if (target.matches(':focus-visible')) target.scrollIntoView({ block: 'nearest', inline: 'nearest' });
}
