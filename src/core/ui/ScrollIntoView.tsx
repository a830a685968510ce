import { type ReactNode, useEffect, useRef } from 'react';

/**
 * Scrolls to its content when that appears: the result of an action may be out of sight of the button that started
 * it.
 */
export function ScrollIntoView({ children }: { readonly children: ReactNode }) {
  const content = useRef<HTMLDivElement>(null);
  // `void`, since newer browsers return a promise, which an effect must not return.
  useEffect(() => void content.current?.scrollIntoView({ block: 'nearest' }), []);
  return (
    <div ref={content} className="into-view">
      {children}
    </div>
  );
}
