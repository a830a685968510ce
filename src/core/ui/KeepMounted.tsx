import { type ReactNode, useRef, useState } from 'react';
import { useLocation } from 'react-router';
import { useReturningFocus } from './useReturningFocus.ts';

interface Props {
  readonly isAway: boolean;
  readonly notice: ReactNode;
  readonly children: ReactNode;
}

/**
 * Shows a notice while something that the children need is unavailable (`isAway`). Children that were already shown
 * stay mounted, but hidden and inert, so that no typed text is lost. If the path changes while the notice is shown,
 * they are unmounted.
 */
export function KeepMounted({ isAway, notice, children }: Props) {
  const { pathname } = useLocation();
  const [standsAt, setStandsAt] = useState<string>();
  const content = useRef<HTMLDivElement>(null);
  useReturningFocus(content, isAway);

  const standsNext = isAway && standsAt !== pathname ? undefined : pathname;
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
