import type { ReactNode } from 'react';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { canRepeat } from '../../editing/canRepeat.ts';
import { SaveStatus } from '../../editing/SaveStatus.tsx';
import type { ServerWriting } from '../../editing/useServerWrite.ts';
import type { FormState } from '../../editing/useVersionedForm.ts';
import { VersionedForm } from '../../editing/VersionedForm.tsx';

interface Props {
  readonly form: FormState;
  readonly write: ServerWriting;
  readonly canSave: boolean;
  readonly saveLabel?: string;
  readonly children: ReactNode;
}

/** A form that lays or moves a cable; what the server couldn't take can be sent again. */
export function CableWriteForm({ form, write, canSave, saveLabel, children }: Props) {
  return (
    <VersionedForm
      form={form}
      canSave={canSave}
      saveLabel={saveLabel}
      showError={(error) =>
        canRepeat(error) ? (
          <SaveStatus mutation={{ ...write, mutate: form.submit }} />
        ) : (
          <ErrorAlert error={error} />
        )
      }
    >
      {children}
    </VersionedForm>
  );
}
