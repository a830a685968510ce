import { type LucideIcon, SlidersHorizontal } from 'lucide-react';

interface Props {
  readonly icon?: LucideIcon;
  /** How many are set. */
  readonly count: number;
}

/** Stands for filters where there is no room for their words. */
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
