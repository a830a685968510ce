import { QueryClient } from '@tanstack/react-query';
import { expect, it, vi } from 'vitest';
import { settleWrite } from '../../core/api/settleWrite.ts';
import type { ImportAnswer } from '../../core/contracts/projectImports.ts';
import { testSession } from '../sessionFixture.ts';
import type { ImportRequest } from './ImportRequest.ts';
import { fetchSourcePdf, uploadExcelPreview, uploadPdfPreview } from './importClient.ts';
import { UnreadableFileError } from './UnreadableFileError.ts';

const send = ({ write, settle = settleWrite }: ImportRequest<ImportAnswer>) =>
  settle(new QueryClient(), write);

/** Mocks a service without any imports. `upload` answers the uploaded file. */
function serve(upload: () => Promise<Response>) {
  return vi
    .spyOn(globalThis, 'fetch')
    .mockImplementation(async (_, init) =>
      init?.method === 'POST' ? upload() : Response.json({ items: [] }),
    );
}

it.each([
  ['excel', uploadExcelPreview, 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'],
  ['pdf', uploadPdfPreview, 'application/pdf'],
] as const)(
  'uploads the bytes of a file as %s, whatever type the browser reports',
  async (format, upload, type) => {
    const fetch = serve(async () => Response.json(testSession));
    const file = new File(['PK\u0003'], ' Plan für Süd.xlsx', { type: 'text/plain' });
    expect(await send(upload(file))).toEqual(testSession);

    const [address, init] = fetch.mock.lastCall ?? [];
    expect(address).toBe(`/api/project-imports/${format}/preview`);
    expect(await new Response(init?.body).text()).toBe('PK\u0003');
    expect(Object.fromEntries(new Headers(init?.headers))).toEqual({
      'content-type': type,
      'x-import-filename': '%20Plan%20f%C3%BCr%20S%C3%BCd.xlsx',
    });
  },
);

it('uploads nothing if the file has been saved again since the user selected it', async () => {
  const upload = vi.fn();
  serve(upload);
  const file = new File([], 'Plan.xlsx');
  vi.spyOn(file, 'arrayBuffer').mockRejectedValue(new DOMException('', 'NotReadableError'));
  await expect(send(uploadExcelPreview(file))).rejects.toBeInstanceOf(UnreadableFileError);
  expect(upload).not.toHaveBeenCalled();
});

it('downloads the source PDF as bytes', async () => {
  vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response(new Uint8Array([37, 80, 68, 70])));
  expect(await fetchSourcePdf('import-1')).toEqual(new Uint8Array([37, 80, 68, 70]));
});
