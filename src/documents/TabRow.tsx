import { type FocusEvent, useEffect, useRef } from 'react';
import { FilterTabs } from '../core/ui/FilterTabs.tsx';
import { takeLostFocus } from '../core/ui/takeLostFocus.ts';
import { SavingBar } from './SavingBar.tsx';
import './tabRow.css';

interface Props<Value extends string> {
  readonly items: readonly { readonly value: Value; readonly label: string }[];
  readonly value: Value | '';
  readonly onChange: (value: Value) => void;
  /** Disables the tabs while a write is running, since its result appears in the current tab. */
  readonly isDisabled?: boolean;
  /** Disables the tabs while the server only computes something, such as a preview. */
  readonly isAsking?: boolean;
}

/** A row of tabs. It can be scrolled sideways if the screen is too narrow for all of them. */
export function TabRow<Value extends string>({
  items,
  value,
  onChange,
  isDisabled = false,
  isAsking = false,
}: Props<Value>) {
  const row = useRef<HTMLFieldSetElement>(null);
  const lastValue = useRef(value);
  // Scrolls to the selected tab, since a link can open any tab. If a finished step has switched the tab and removed
  // the clicked button, the new tab takes the focus.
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

/**
 * Scrolls to a tab that was reached by keyboard, since browsers may show it only in part. A tapped tab stays where
 * it is, so that nothing moves under the finger.
 */
function showWhole({ target }: FocusEvent<HTMLElement>): void {
  if (target.matches(':focus-visible')) target.scrollIntoView({ block: 'nearest', inline: 'nearest' });
}
