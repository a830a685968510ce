import { useLoadingText } from './useLoadingText.ts';

/** Stands inside a panel while its data loads. */
export function LoadingIndicator({ label }: { readonly label?: string }) {
  const text = useLoadingText();
  return (
    <p role="status" className="loading">
      <span className="spinner" />
      {label ?? text}
    </p>
  );
}
