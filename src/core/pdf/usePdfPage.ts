import { useEffect, useState } from 'react';
import { ApiError } from '../api/ApiError.ts';
import type { OpeningPdf, PdfFile, PdfPage } from './openPdf.ts';
import { startVisibleTimeout } from './startVisibleTimeout.ts';

const OPEN_TIMEOUT_MS = 45_000;

/**
 * The page of a file that is being looked at. While another one is fetched, the former stays. A number past the end means
 * the last page. Another `open` is another file.
 */
export function usePdfPage(open: () => OpeningPdf, number: number) {
  const [file, setFile] = useState<PdfFile>();
  const [page, setPage] = useState<PdfPage>();
  const [error, setError] = useState<ApiError>();
  const [attempt, setAttempt] = useState(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another attempt opens the file anew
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
    /** Not known until the file is open. */
    pageCount: file?.pageCount,
    /** Opens the file anew: what one attempt couldn't fetch, the renderer never asks for again. */
    reopen() {
      setError(undefined);
      setAttempt((count) => count + 1);
    },
  };
}
