interface Choice<Value extends string> {
  readonly value: Value;
  readonly label: string;
}

interface Props<Value extends string> {
  readonly items: readonly Choice<Value>[];
  readonly value: Value;
  readonly onChange: (value: Value) => void;
  /** What the user chooses, for screen readers. */
  readonly label: string;
  readonly isDisabled?: boolean;
}

/** Buttons for choosing one of a few values. Unlike `FilterTabs`, screen readers don't announce them as tabs. */
export function ChoiceButtons<Value extends string>(props: Props<Value>) {
  const { items, value, onChange, label, isDisabled = false } = props;
  return (
    <fieldset className="tabs" aria-label={label} disabled={isDisabled}>
      {items.map((item) => (
        <button
          key={item.value}
          type="button"
          aria-pressed={item.value === value}
          onClick={() => onChange(item.value)}
        >
          {item.label}
        </button>
      ))}
    </fieldset>
  );
}
