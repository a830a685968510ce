import { type ReactNode, useRef, useState } from 'react';
import { useLocation } from 'react-router';
import { useReturningFocus } from './useReturningFocus.ts';

interface Props {
  readonly isAway: boolean;
  readonly notice: ReactNode;
  readonly children: ReactNode;
}

/**
 * Shows the notice while what its children need is away. If they stood there already, they stay mounted behind it,
 * hidden and out of reach, so that nothing typed is lost; they go when the address changes.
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
