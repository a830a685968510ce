import { useLoadingText } from './useLoadingText.ts';

/** Shown inside a panel while its data is loading. */
export function LoadingIndicator({ label }: { readonly label?: string }) {
  const text = useLoadingText();
  return (
    <p role="status" className="loading">
      <span className="spinner" />
      {label ?? text}
    </p>
  );
}
