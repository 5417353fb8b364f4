/*
 * Wraps single client calls so that a test can fire one save directly and await its answer. The
 * methods for AI settings, chat models, users and icons go through one generic sender, while a
 * chat session is created by the request that the chat client describes.
 */
import { type AiAdminSettings, type AiAdminSettingsChange, aiSettingsPath } from '#/api/aiAdmin.ts';
import { type Answer, apiRequest } from '#/api/apiRequest.ts';
import { requestData } from '#/api/appData.ts';
import { adminModelsPath, type ChatModel } from '#/api/chatModels.ts';
import { customIconsQueryKey, type NewCustomIcon, profileQueryKey } from '#/api/iam.ts';
import type { CustomIcon, ProfileChange, UserProfile } from '#/api/iamRecords.ts';
import { serverPath } from '#/api/serverPath.ts';
import { chatCreation } from '#/apps/chat/client.ts';
import type { ChatSession } from '#/apps/chat/records.ts';

/** What the client sends through its list of saves, as single requests. */

const [icons] = customIconsQueryKey;

/**
 * `Data` only types the answer for the caller. It's gone at run time, so a wrong type argument
 * shows up as a failing expectation and not here.
 */
const send = <Data>(method: 'POST' | 'PUT' | 'PATCH' | 'DELETE', url: string, data?: unknown) =>
  apiRequest<Answer<Data>>({ method, url, data });

export const saveAiSettings = (data: AiAdminSettingsChange) =>
  send<AiAdminSettings>('PUT', aiSettingsPath, data);

/**
 * The list is sent whole, inside an object under `models`, not as a bare array.
 */
export const saveChatModels = (models: readonly ChatModel[]) =>
  send<ChatModel[]>('PUT', adminModelsPath, { models });

export const approveUser = (id: string) => send('POST', serverPath`/api/v1/iam/user/${id}/approve`);

/**
 * The first part of the profile's query key doubles as its address.
 */
export const updateProfile = (data: ProfileChange) =>
  send<UserProfile>('PATCH', profileQueryKey[0], data);

export const uploadCustomIcon = (data: NewCustomIcon) => send<CustomIcon>('POST', icons, data);

export const deleteCustomIcon = (id: string) => send('DELETE', icons + serverPath`/${id}`);

export const createChatSession = (user: string) => requestData<ChatSession>(chatCreation(user));
