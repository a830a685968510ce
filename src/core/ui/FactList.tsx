import type { ReactNode } from 'react';
import { softHyphens } from '../display/softHyphens.ts';

interface Props {
  /** Names with their values. Those without a value are skipped. */
  readonly facts: readonly (readonly [name: string, value: ReactNode])[];
  readonly className?: string;
}

/** The known facts about an object. */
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
