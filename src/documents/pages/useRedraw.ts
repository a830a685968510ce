import { useEffect, useRef, useState } from 'react';

/** The time in which the next area that is drawn takes the place of a region's own. */
export function useRedraw() {
  const [request, setRequest] = useState(0);
  const [isRefused, setIsRefused] = useState(false);
  const hint = useRef<HTMLDivElement>(null);
  const isOn = request > 0;
  useEffect(() => {
    if (!isOn) return;
    hint.current?.focus({ preventScroll: true });
    // The page to draw on follows it.
    hint.current?.scrollIntoView({ block: 'start' });
  }, [isOn]);
  return {
    isOn,
    /** For the viewer: another number begins a selection, 0 ends it. */
    request,
    /** Whether the last area was none that the region can have. */
    isRefused,
    hint,
    begin() {
      setRequest(1);
      setIsRefused(false);
    },
    refuse() {
      setRequest((last) => last + 1);
      setIsRefused(true);
    },
    end: () => setRequest(0),
  };
}
