import type { LucideIcon } from 'lucide-react';
import type { KeyboardEvent } from 'react';

interface FilterTab<Value extends string> {
  readonly value: Value;
  readonly label: string;
  readonly icon?: LucideIcon;
  readonly testId?: string;
}

interface Props<Value extends string> {
  readonly items: readonly FilterTab<Value>[];
  readonly value: Value;
  readonly onChange: (value: Value) => void;
  /** What the tabs choose between, for screen readers. */
  readonly label?: string;
}

export function FilterTabs<Value extends string>({ items, value, onChange, label }: Props<Value>) {
  return (
    <div role="tablist" className="tabs" aria-label={label} onKeyDown={moveFocus}>
      {items.map(({ value: itemValue, label: itemLabel, icon: Icon, testId }) => (
        <button
          key={itemValue}
          type="button"
          role="tab"
          aria-selected={itemValue === value}
          onClick={() => onChange(itemValue)}
          data-testid={testId}
        >
          {Icon && <Icon size={20} aria-hidden />}
          {itemLabel}
        </button>
      ))}
    </div>
  );
}

/** Lets the arrow keys move the focus between tabs, as screen readers announce for a tab list. */
function moveFocus(event: KeyboardEvent) {
  const tab = event.target instanceof Element ? event.target : null;
  const neighbour =
    event.key === 'ArrowRight'
      ? tab?.nextElementSibling
      : event.key === 'ArrowLeft'
        ? tab?.previousElementSibling
        : null;
  if (neighbour instanceof HTMLElement) neighbour.focus();
}
