import { z } from 'zod';
import { anyCode, looseOptional, stringOrEmpty } from './answerFields.ts';
import type { Explanation } from './Explanation.ts';
import { lineText, listOf, text, trimmedText, uuid, Version } from './fields.ts';
import { lazySchema } from './lazySchema.ts';

export const LanguageMode = lazySchema(() => z.enum(['auto', 'de', 'ru']));
export type LanguageMode = z.infer<typeof LanguageMode>;

export const UserRole = lazySchema(() => z.enum(['ADMIN', 'EMPLOYEE']));
export type UserRole = z.infer<typeof UserRole>;

export const User = lazySchema(() =>
  z.object({
    id: uuid,
    login: z.string(),
    email: z.string().nullable(),
    name: z.string(),
    /** A user with a role that this version doesn't know yet has an employee's rights. */
    role: UserRole.catch('EMPLOYEE'),
    languageMode: LanguageMode.catch('auto'),
    /** Whether the user still has a temporary password. */
    mustChangePassword: z.boolean(),
    organizationId: uuid,
    organizationName: z.string(),
    /** Server time of the session check, in milliseconds. The lease for offline work starts then. */
    offlineVerifiedAt: looseOptional(z.number()),
  }),
);
export type User = z.infer<typeof User>;

export const AuthSession = lazySchema(() => z.object({ user: User, csrfToken: stringOrEmpty }));
export type AuthSession = z.infer<typeof AuthSession>;

export const Company = lazySchema(() => z.object({ id: uuid, name: z.string(), version: z.int() }));
export type Company = z.infer<typeof Company>;

/** The fields of an account that other employees see. */
export const Colleague = lazySchema(() => z.object({ name: z.string(), role: anyCode<UserRole>() }));
export type Colleague = z.infer<typeof Colleague>;
export const ColleaguePage = lazySchema(() => listOf(Colleague));

/** An account as an administrator sees it. */
export const Employee = lazySchema(() =>
  User.extend({
    role: anyCode<UserRole>(),
    blocked: z.boolean(),
    createdAt: z.string(),
    projectCount: z.number(),
  }),
);
export type Employee = z.infer<typeof Employee>;
export const EmployeePage = lazySchema(() => listOf(Employee));
export type EmployeePage = z.infer<typeof EmployeePage>;

const login = lazySchema(() =>
  trimmedText(3, 100)
    .regex(/^[a-zA-Z0-9._@-]+$/)
    .toLowerCase(),
);
const email = lazySchema(() => z.string().trim().toLowerCase().pipe(z.email().max(254)));
const optionalEmail = lazySchema(() =>
  z.union([z.literal('').transform(() => null), z.null(), email]).default(null),
);
const newPassword = lazySchema(() => text(12, 128));
const knownPassword = lazySchema(() => text(1, 128));
const companyName = lazySchema(() => lineText(2, 200));

export const LoginInput = lazySchema(() => z.strictObject({ login, password: knownPassword }));
export type LoginInput = z.infer<typeof LoginInput>;

const unconfirmedPassword = {
  path: ['confirmPassword'],
  message: 'PASSWORDS_DO_NOT_MATCH',
  params: { text: 'errors.PASSWORDS_DO_NOT_MATCH' } satisfies Explanation,
};

export const CompanyRegistrationInput = lazySchema(() =>
  z
    .strictObject({
      companyName,
      login,
      email,
      adminName: lineText(0, 100)
        .transform((name) => name || undefined)
        .optional(),
      password: newPassword,
      confirmPassword: newPassword,
    })
    .refine((input) => input.password === input.confirmPassword, unconfirmedPassword),
);
export type CompanyRegistrationInput = z.infer<typeof CompanyRegistrationInput>;

export const PasswordChangeInput = lazySchema(() =>
  z
    .strictObject({ currentPassword: knownPassword, newPassword, confirmPassword: newPassword })
    .refine((input) => input.newPassword === input.confirmPassword, unconfirmedPassword),
);
export type PasswordChangeInput = z.infer<typeof PasswordChangeInput>;

export const EmployeeInput = lazySchema(() =>
  z.strictObject({
    login,
    name: lineText(1, 100),
    password: newPassword,
    email: optionalEmail,
  }),
);
export type EmployeeInput = z.infer<typeof EmployeeInput>;

/** Body for creating an account of either role. It needs a login or an e-mail address. */
export const UserCreateInput = lazySchema(() =>
  z
    .strictObject({
      login: login.optional(),
      email: optionalEmail,
      name: lineText(1, 100),
      password: newPassword,
      role: UserRole.default('EMPLOYEE'),
    })
    .refine((input) => input.login !== undefined || input.email !== null, {
      path: ['login'],
      message: 'LOGIN_REQUIRED',
    }),
);
export type UserCreateInput = z.infer<typeof UserCreateInput>;

export const CompanyUpdateInput = lazySchema(() => z.strictObject({ name: companyName, version: Version }));
export type CompanyUpdateInput = z.infer<typeof CompanyUpdateInput>;

export const PreferencesInput = lazySchema(() => z.strictObject({ languageMode: LanguageMode }));
export type PreferencesInput = z.infer<typeof PreferencesInput>;

/** A password that an administrator sets for another user. */
export const PasswordResetInput = lazySchema(() => z.strictObject({ password: newPassword }));
export type PasswordResetInput = z.infer<typeof PasswordResetInput>;

export const EmployeeUpdateInput = lazySchema(() =>
  z.strictObject({ name: lineText(1, 100), role: UserRole }),
);
export type EmployeeUpdateInput = z.infer<typeof EmployeeUpdateInput>;

export const BlockInput = lazySchema(() => z.strictObject({ blocked: z.boolean() }));
export type BlockInput = z.infer<typeof BlockInput>;
