import { Loader } from 'lucide-react';
import { useLoadingText } from './useLoadingText.ts';

/** Replaces a page or list while it is loading, and takes about as much space. */
export function LoadingState() {
  const text = useLoadingText();
  return (
    <div className="loading-state">
      <p role="status" className="loading">
        <Loader size={22} className="spinning" aria-hidden />
        {text}
      </p>
      <span className="skeleton" />
      <span className="skeleton" />
      <span className="skeleton" />
    </div>
  );
}
