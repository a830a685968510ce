import type { ReactNode } from 'react';
import type { ReleasePreview } from '../../core/contracts/planning.ts';
import { nameTube } from '../../core/display/nameTube.ts';
import { takeLostFocus } from '../../core/ui/takeLostFocus.ts';

type Line = Omit<ReleasePreview, 'token'>;

interface Props {
  readonly title: string;
  readonly lines: readonly Line[];
  readonly children: ReactNode;
}

/** What the server would do, splice by splice, before anybody agrees to it. */
export function StepReview({ title, lines, children }: Props) {
  return (
    <section className="step-review" tabIndex={-1} ref={takeLostFocus}>
      <h3>{title}</h3>
      <ul>
        {lines.map((line) => (
          <li key={`${line.sourceCable} ${line.hkBd}`}>
            {line.sourceCable} · {nameTube(line.hkBd, undefined, 'source')} → {line.targetCable} ·{' '}
            {nameTube(line.bd, undefined, 'target')} → {line.kvz}
          </li>
        ))}
      </ul>
      {children}
    </section>
  );
}
