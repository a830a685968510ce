import { useEffect, useState } from 'react';
import { ApiError } from '../../core/api/ApiError.ts';
import { openPdf, type PdfFile, type PdfPage } from '../../core/pdf/openPdf.ts';
import { startPatience } from './startPatience.ts';

const OPEN_PATIENCE_MS = 45_000;

/** The page of a file that is being looked at. While another one is fetched, the former stays. */
export function usePdfPage(address: string, number: number) {
  const [file, setFile] = useState<PdfFile>();
  const [page, setPage] = useState<PdfPage>();
  const [error, setError] = useState<ApiError>();
  const [attempt, setAttempt] = useState(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another attempt opens the file anew
  useEffect(() => {
    let isLeft = false;
    const opening = openPdf({ address });
    const fail = (code: string) => {
      if (isLeft) return;
      leave();
      setError(new ApiError(422, code));
    };
    const stopPatience = startPatience(OPEN_PATIENCE_MS, () => fail('PDF_RENDER_TIMEOUT'));
    function leave() {
      isLeft = true;
      stopPatience();
      opening.close();
    }
    opening.file.then(
      (opened) => {
        stopPatience();
        if (!isLeft) setFile(opened);
      },
      () => fail('PDF_VIEW_FAILED'),
    );
    return () => {
      leave();
      setFile(undefined);
      setPage(undefined);
    };
  }, [address, attempt]);

  useEffect(() => {
    if (!file) return undefined;
    let isLeft = false;
    file.readPage(number).then(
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
    isOpen: file !== undefined,
    /** Opens the file anew: what one attempt couldn't fetch, the renderer never asks for again. */
    reopen() {
      setError(undefined);
      setAttempt((count) => count + 1);
    },
  };
}
