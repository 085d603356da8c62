import { FunctionUtil } from '../../routers/page_stack';
import { showLoading } from '../../routers/waiting';
import { ToastUtil } from '../../utils/toast_util';
import { ButtonDefault } from '../../widget/buttons/button_default';
import { MyAppBar } from '../../widget/bars/my_app_bar';
import { SyTipWidget } from '../../widget/dialogs/sy_tip_widget';
import type { Exhibit } from '../exhibit';

const tip =
  '未发布成功的视频数量已超过5个，请前往“我的创作”删除未审核通过记录或等待审核通过后再继续上传新视频。';

export default {
  title: 'Creator parts',
  states: {
    'App bar': () => <MyAppBar title="我的创作" />,
    'App bar with an action': () => (
      <MyAppBar title="视频信息" actions={<button className="h-full px-16 text-14">编辑</button>} />
    ),
    Button: () => (
      <div className="px-16">
        <ButtonDefault text="下一步" fontSize={15} height="0.88rem" onTap={() => ToastUtil.show('Tapped')} />
      </div>
    ),
    Tip: () => (
      <button
        className="mx-16 h-36 rounded-4 bg-gold px-12 text-white"
        onClick={() => FunctionUtil.popDialog(SyTipWidget, { text: tip })}
      >
        Open
      </button>
    ),
    'Loading dialog': () => (
      <button
        className="mx-16 h-36 rounded-4 bg-gold px-12 text-white"
        onClick={() => setTimeout(showLoading().close, 1500)}
      >
        Open for 1.5 s
      </button>
    ),
  },
} satisfies Exhibit;
