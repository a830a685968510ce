import { type ComponentProps, type KeyboardEvent, useRef, useState } from 'react';

interface Props extends Pick<ComponentProps<'select'>, 'disabled' | 'children'> {
  readonly label: string;
  /** Where everybody else sees what the choice is about. */
  readonly isLabelOnlyRead?: boolean;
  readonly value: string;
  readonly onChange: (value: string) => void;
  readonly testId?: string | undefined;
}

/**
 * A choice that is sent at once. On a closed list each arrow key chooses the next entry; what is chosen so counts with
 * Enter, or once the field is left.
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
  // Whoever has just chosen stays there while that is sent.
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
    // These open the list, which tells only what is chosen in the end.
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
