import { useEffect, useState } from 'react';
import { ApiError } from '../api/ApiError.ts';
import type { OpeningPdf, PdfFile, PdfPage } from './openPdf.ts';
import { startVisibleTimeout } from './startVisibleTimeout.ts';

const OPEN_TIMEOUT_MS = 45_000;

/**
 * Returns a page of a file. While the next page is being fetched, the previous one stays. A number past the end
 * means the last page. A new `open` function opens another file.
 */
export function usePdfPage(open: () => OpeningPdf, number: number) {
  const [file, setFile] = useState<PdfFile>();
  const [page, setPage] = useState<PdfPage>();
  const [error, setError] = useState<ApiError>();
  const [attempt, setAttempt] = useState(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each new attempt reopens the file
  useEffect(() => {
    let isLeft = false;
    const opening = open();
    const fail = (code: string) => {
      if (isLeft) return;
      leave();
      setError(new ApiError(422, code));
    };
    const stopTimeout = startVisibleTimeout(OPEN_TIMEOUT_MS, () => fail('PDF_RENDER_TIMEOUT'));
    function leave() {
      isLeft = true;
      stopTimeout();
      opening.close();
    }
    opening.file.then(
      (opened) => {
        stopTimeout();
        if (!isLeft) setFile(opened);
      },
      () => fail('PDF_VIEW_FAILED'),
    );
    return () => {
      leave();
      setFile(undefined);
      setPage(undefined);
    };
  }, [open, attempt]);

  useEffect(() => {
    if (!file) return undefined;
    let isLeft = false;
    file.readPage(Math.min(number, file.pageCount)).then(
      (read) => !isLeft && setPage(read),
      () => !isLeft && setError(new ApiError(422, 'PDF_VIEW_FAILED')),
    );
    return () => {
      isLeft = true;
      setError(undefined);
    };
  }, [file, number]);

  useEffect(() => () => page?.release(), [page]);

  return {
    page,
    error,
    /** Undefined until the file is open. */
    pageCount: file?.pageCount,
    /** Reopens the file, since the renderer never retries a part that it failed to fetch. */
    reopen() {
      setError(undefined);
      setAttempt((count) => count + 1);
    },
  };
}
