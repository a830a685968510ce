import { type ReactNode, useLayoutEffect } from 'react';
import type { ReleasePreview } from '../../core/contracts/planning.ts';
import type { KnownCable } from '../../core/display/cableTwins.ts';
import { nameMentionedCableBesideEnds } from '../../core/display/nameMentionedCable.ts';
import { nameTube } from '../../core/display/nameTube.ts';
import { ignoreSecondTap } from '../../core/ui/ignoreSecondTap.ts';
import { takeLostFocus } from '../../core/ui/takeLostFocus.ts';

type Line = Omit<ReleasePreview, 'token'>;

interface Props {
  readonly title: string;
  readonly lines: readonly Line[];
  readonly cables: readonly KnownCable[];
  readonly children: ReactNode;
}

/** Shows what the server would change, splice by splice, before the user confirms it. */
export function StepReview({ title, lines, cables, children }: Props) {
  useLayoutEffect(ignoreSecondTap, []);
  const nameCable = (label: string) => nameMentionedCableBesideEnds({ label }, cables);
  return (
    <section className="step-review" tabIndex={-1} ref={takeLostFocus}>
      <h3>{title}</h3>
      <ul>
        {lines.map((line) => (
          <li key={`${line.sourceCable} ${line.hkBd}`}>
            {nameCable(line.sourceCable)} · {nameTube(line.hkBd, undefined, 'source')} →{' '}
            {nameCable(line.targetCable)} · {nameTube(line.bd, undefined, 'target')} → {line.kvz}
          </li>
        ))}
      </ul>
      {children}
    </section>
  );
}
