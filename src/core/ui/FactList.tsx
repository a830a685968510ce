import type { ReactNode } from 'react';
import { softHyphens } from '../display/softHyphens.ts';

interface Props {
  /** Each name with its value; one without a value is left out. */
  readonly facts: readonly (readonly [name: string, value: ReactNode])[];
  readonly className?: string;
}

/** What is known of one thing. */
export function FactList({ facts, className = 'facts' }: Props) {
  return (
    <dl className={className}>
      {facts.map(
        ([name, value]) =>
          value != null &&
          value !== '' && (
            <div key={name}>
              <dt>{softHyphens(name)}</dt>
              <dd>{value}</dd>
            </div>
          ),
      )}
    </dl>
  );
}
