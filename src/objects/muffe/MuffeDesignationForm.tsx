import { searchChange } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { type Muffe, MuffeRenameInput } from '../../core/contracts/muffe.ts';
import { TextField } from '../../core/ui/TextField.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { muffePath } from './muffePath.ts';
import { muffeQuery } from './useMuffe.ts';

export function MuffeDesignationForm({ muffe }: { readonly muffe: Muffe }) {
  const { t } = useTexts();
  const write = useServerWrite('network');
  const form = useVersionedForm({
    values: { designation: muffe.designation },
    version: muffe.version,
    contract: MuffeRenameInput,
    keptAs: `muffe-name:${muffe.projectId}/${muffe.id}`,
    write,
    send(body, then) {
      const outcome = searchChange(muffeQuery(muffe));
      write.mutate(serverWrite<MuffeRenameInput>('PATCH', muffePath(muffe), body, outcome), then);
    },
  });
  return (
    // `VersionedForm` discards the input itself, but only shows the cancel button if it gets an `onCancel`.
    <VersionedForm form={form} onCancel={form.isEdited ? form.reload : undefined}>
      <TextField
        label={t('network.designation')}
        {...form.text('designation')}
        required
        maxLength={100}
        autoComplete="off"
      />
    </VersionedForm>
  );
}
