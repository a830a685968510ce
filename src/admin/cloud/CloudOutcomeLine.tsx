import { useEffect, useState } from 'react';
import { PathText } from '../../core/ui/PathText.tsx';
import type { CloudOutcome } from './useCloudOutcomes.ts';

/** The outcome of the last action. Stays visible while the page is scrolled, until the user types something. */
export function CloudOutcomeLine({ outcome }: { readonly outcome: CloudOutcome }) {
  const [isPinned, setIsPinned] = useState(true);
  useEffect(() => {
    const letGo = () => setIsPinned(false);
    window.addEventListener('input', letGo);
    return () => window.removeEventListener('input', letGo);
  }, []);
  const look = outcome.hasFailed ? 'failure-note' : 'done-note';
  return (
    <p role="status" className={`cloud-outcome ${look} ${isPinned ? 'pinned' : ''}`}>
      <PathText text={outcome.text} />
    </p>
  );
}
