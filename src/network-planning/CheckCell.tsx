import { memo } from 'react';

interface Props {
  readonly id: string;
  readonly name: string;
  /** The state of the tube or splice unit, shown below its name. */
  readonly state?: string | undefined;
  readonly isChecked: boolean;
  readonly isDisabled?: boolean;
  /** Memoize this function if there are many cells: otherwise one click rerenders all of them. */
  readonly onToggle: (id: string, isChecked: boolean) => void;
}

/** The checkbox for one of many tubes or splice units. Place the cells in a `.check-cells` element. */
export const CheckCell = memo(function CheckCell(props: Props) {
  const { id, name, state, isChecked, isDisabled = false, onToggle } = props;
  // Uses a class, since `:has(:checked)` would make the browser check all cells at every click.
  const look = isChecked ? ' checked' : '';
  return (
    <label className={`check-cell${look}${isDisabled ? ' off' : ''}`}>
      <input
        type="checkbox"
        checked={isChecked}
        disabled={isDisabled}
        onChange={({ target }) => onToggle(id, target.checked)}
      />
      <span>
        <b>{name}</b>
        {state && <small>{state}</small>}
      </span>
    </label>
  );
});
