import type { ReactNode } from 'react';

interface Props {
  /** The colour, and anything else before the name. */
  readonly mark: ReactNode;
  readonly children: ReactNode;
}

/** A name with its colour. The name may wrap, but its first line always stays beside the colour. */
export function ColoredName({ mark, children }: Props) {
  return (
    <span className="colored-name">
      {mark} <span>{children}</span>
    </span>
  );
}
