import { ApiError } from '../../core/api/ApiError.ts';
import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { LoadingIndicator } from '../../core/ui/LoadingIndicator.tsx';
import type { FallbackProps } from '../../core/ui/onDemand.tsx';

/** Shown until the viewer's code has loaded. The content beside the viewer can already be used. */
export function PdfViewerFallback({ hasFailed, onRetry }: FallbackProps<object>) {
  if (!hasFailed) return <LoadingIndicator />;
  return <ErrorState error={new ApiError(422, 'PDF_VIEW_FAILED')} onRetry={onRetry} />;
}
