import type { ReactNode } from 'react';

interface Props {
  /** Its colour, and what else stands before the name. */
  readonly mark: ReactNode;
  readonly children: ReactNode;
}

/** A name that is known by its colour. It may take several lines, but never begins on another one than the colour. */
export function ColoredName({ mark, children }: Props) {
  return (
    <span className="colored-name">
      {mark} <span>{children}</span>
    </span>
  );
}
