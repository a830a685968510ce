import { Loader } from 'lucide-react';
import { useLoadingText } from './useLoadingText.ts';

/** Stands for a whole page or list while it loads, and takes about the room that it will take. */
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
