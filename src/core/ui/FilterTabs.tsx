import type { KeyboardEvent } from 'react';

interface Props<Value extends string> {
  readonly items: readonly { readonly value: Value; readonly label: string; readonly testId?: string }[];
  readonly value: Value;
  readonly onChange: (value: Value) => void;
  /** What the tabs choose between, for screen readers. */
  readonly label?: string;
}

export function FilterTabs<Value extends string>({ items, value, onChange, label }: Props<Value>) {
  return (
    <div role="tablist" className="tabs" aria-label={label} onKeyDown={moveFocus}>
      {items.map((item) => (
        <button
          key={item.value}
          type="button"
          role="tab"
          aria-selected={item.value === value}
          onClick={() => onChange(item.value)}
          data-testid={item.testId}
        >
          {item.label}
        </button>
      ))}
    </div>
  );
}

/** Screen readers announce that the arrow keys move within a tab list. */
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
