import { type ComponentProps, type KeyboardEvent, useRef, useState } from 'react';

interface Props extends Pick<ComponentProps<'select'>, 'disabled' | 'children'> {
  readonly label: string;
  /** Whether the label is only read by screen readers, since everybody else sees what the choice is about. */
  readonly isLabelOnlyRead?: boolean;
  readonly value: string;
  readonly onChange: (value: string) => void;
  readonly testId?: string | undefined;
}

/**
 * A select whose choice is sent immediately. While its list is closed, each press of an arrow key selects the next
 * entry. Such a selection is only sent with Enter, or when the field loses the focus.
 */
export function CommittedSelect({
  label,
  isLabelOnlyRead = false,
  value,
  onChange,
  testId,
  disabled = false,
  children,
}: Props) {
  const isStepping = useRef(false);
  const [hasFocus, setHasFocus] = useState(false);
  // While a choice is being sent, the field keeps the focus.
  const isHeld = disabled && hasFocus;
  const [passing, setPassing] = useState<string>();

  function commit(chosen = passing) {
    setPassing(undefined);
    if (chosen !== undefined && chosen !== value) onChange(chosen);
  }

  function press(event: KeyboardEvent) {
    const { key, altKey } = event;
    if (isHeld && key !== 'Tab') return event.preventDefault();
    if (key === 'Enter' && passing !== undefined) {
      event.preventDefault();
      commit();
    }
    // These keys open the list, which only reports the final choice.
    isStepping.current = !(key === 'Enter' || key === ' ' || altKey);
  }

  return (
    <label>
      {isLabelOnlyRead ? <span className="read-out">{label}</span> : label}
      <select
        disabled={disabled && !isHeld}
        aria-disabled={isHeld}
        value={passing ?? value}
        onKeyDown={press}
        onPointerDown={() => {
          isStepping.current = false;
        }}
        onMouseDown={(event) => isHeld && event.preventDefault()}
        onFocus={() => setHasFocus(true)}
        onChange={({ target }) => (isStepping.current ? setPassing(target.value) : commit(target.value))}
        onBlur={() => {
          setHasFocus(false);
          commit();
        }}
        data-testid={testId}
      >
        {children}
      </select>
    </label>
  );
}
