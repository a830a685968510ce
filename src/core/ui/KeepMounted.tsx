import { type ReactNode, useRef, useState } from 'react';
import { useLocation } from 'react-router';
import { useReturningFocus } from './useReturningFocus.ts';

interface Props {
  readonly isAway: boolean;
  readonly notice: ReactNode;
  /** What the children belong to; by default the path. */
  readonly place?: string;
  readonly children: ReactNode;
}

/**
 * Shows a notice while something that the children need is unavailable (`isAway`). Children that were already shown
 * stay mounted, but hidden and inert, so that no typed text is lost. If `place` changes while the notice is shown,
 * they are unmounted.
 */
export function KeepMounted({ isAway, notice, place, children }: Props) {
  const { pathname } = useLocation();
  const current = place ?? pathname;
  const [standsAt, setStandsAt] = useState<string>();
  const content = useRef<HTMLDivElement>(null);
  useReturningFocus(content, isAway);

  const standsNext = isAway && standsAt !== current ? undefined : current;
  if (standsAt !== standsNext) setStandsAt(standsNext);

  return (
    <>
      {isAway && notice}
      {standsNext !== undefined && (
        <div
          ref={content}
          hidden={isAway}
          inert={isAway}
          style={isAway ? undefined : { display: 'contents' }}
        >
          {children}
        </div>
      )}
    </>
  );
}
