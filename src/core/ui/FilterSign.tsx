import { type LucideIcon, SlidersHorizontal } from 'lucide-react';

interface Props {
  readonly icon?: LucideIcon;
  /** The number of active filters. */
  readonly count: number;
}

/** An icon for the filters of a list, where there is no space for their names. */
export function FilterSign({ icon: Icon = SlidersHorizontal, count }: Props) {
  return (
    <>
      <Icon size={20} className="sign" aria-hidden />
      {count > 0 && (
        <b className="sign filter-count" aria-hidden>
          {count}
        </b>
      )}
    </>
  );
}
