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
  ...attributes
}: Props) {
  const isStepping = useRef(false);
  const [passing, setPassing] = useState<string>();

  function commit(chosen = passing) {
    setPassing(undefined);
    if (chosen !== undefined && chosen !== value) onChange(chosen);
  }

  function press(event: KeyboardEvent) {
    const { key, altKey } = event;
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
        {...attributes}
        value={passing ?? value}
        onKeyDown={press}
        onPointerDown={() => {
          isStepping.current = false;
        }}
        onChange={({ target }) => (isStepping.current ? setPassing(target.value) : commit(target.value))}
        onBlur={() => commit()}
        data-testid={testId}
      />
    </label>
  );
}
