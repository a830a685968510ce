import { type ReactNode, useEffect, useRef } from 'react';

/** How something ended, which may stand out of sight of the button that began it. */
export function ScrollIntoView({ children }: { readonly children: ReactNode }) {
  const content = useRef<HTMLDivElement>(null);
  // Newer browsers return a promise, which an effect must not.
  useEffect(() => void content.current?.scrollIntoView({ block: 'nearest' }), []);
  return (
    <div ref={content} className="into-view">
      {children}
    </div>
  );
}
