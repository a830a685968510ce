import { memo } from 'react';

interface Props {
  readonly id: string;
  readonly name: string;
  /** What there is to know of it. */
  readonly state?: string | undefined;
  readonly isChecked: boolean;
  readonly isDisabled?: boolean;
  /** The same function for all cells, so that a tap draws only one anew. */
  readonly onToggle: (id: string, isChecked: boolean) => void;
}

/** One of many tubes or splice units to tick; they stand in ".check-cells". */
export const CheckCell = memo(function CheckCell(props: Props) {
  const { id, name, state, isChecked, isDisabled = false, onToggle } = props;
  // A rule that asks for the box's state makes the browser look through all cells at every tap.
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
