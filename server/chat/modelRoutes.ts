import type { ChatServiceStatus } from '#/apps/chat/records.ts';
import { chatModels, settingsOf } from '../admin/providers.ts';
import type { Routes } from '../family.ts';

/** Whether an assistant is available, and its models, as set in Administration. */
export const modelRoutes: Routes = (api, services) => {
  api.get('/status', (c) => {
    const status: ChatServiceStatus = {
      configured: settingsOf(services).deepseek_configured,
      default_thinking: 'medium',
    };
    return c.json({ data: status });
  });
  api.get('/models', (c) =>
    c.json({ data: chatModels(services.store).filter((model) => model.enabled) }),
  );
};
